import { clock } from "../clock";
import { storage } from "../storage";

const KEY = "lost_scripts";

/** Browsers from before autumn 2026 remember a script that failed as long as the page lives. */
const MOST_FAILURES = 3;

/** Milliseconds. What failed longer ago has nothing to do with what fails now. */
const MEMORY = 600_000;

/** Milliseconds from one new start to the next for the same reason, doubled with each one within the last hour. */
const PAUSE = 60_000;
const HOUR = 3_600_000;

/** Milliseconds for an answer, and for a whole script on a narrow line. Some lines swallow what is asked. */
const PATIENCE = 10_000;
const LONGEST = 60_000;

/** Starts the page again when it has grown old, or a script that comes by need doesn't come any more. */
export class LostScripts {
  private asking = false;
  private failures: [failure: string, time: number][] = [];
  private readonly stored = new Set<string>();

  /** `whenFree` waits until the player has seen what he should see to its end: an old page can still show it. */
  constructor(
    private readonly startAgain: (reason: "line" | "version") => void,
    private readonly whenFree = async () => {},
  ) {}

  /** Many can fail at once, and count as one. */
  async onLost(failure: string) {
    if (this.asking) return;
    this.asking = true;
    const isOld = await isPageOld();
    // A new build takes the old scripts away.
    if (isOld) this.startAgain("version");
    // While nothing can be reached, nothing is wrong with the script.
    if (isOld === false && this.countFailures(failure) >= MOST_FAILURES) await this.help(failure);
    this.asking = false;
  }

  /** The services may have started anew with a game whose messages this page can't read. */
  async onConnected() {
    if (!(await isPageOld())) return;
    await this.whenFree();
    // Somewhere on the way an old page may be kept, which each new start would bring again.
    if (takeStart("version")) this.startAgain("version");
  }

  /** What fails though the browser has stored it comes with a new start, however many others were lost before. */
  private async help(failure: string) {
    const isThere = this.stored.has(failure);
    if (!isThere && (await isStored(failure))) this.stored.add(failure);
    else if (takeStart(isThere ? failure : "line")) this.startAgain("line");
  }

  /** By what the browser says of them: most browsers name the script. */
  private countFailures(failure: string) {
    const now = clock.steady();
    this.failures = [...this.failures.filter(([, time]) => now - time < MEMORY), [failure, now]];
    return this.failures.filter(([other]) => other === failure).length;
  }
}

/** What new starts don't bring either must not start the page without end: each one for the same waits longer. */
function takeStart(reason: string) {
  const now = clock.now();
  const known: { reason: string; time: number }[] = JSON.parse(storage.get(KEY) ?? "[]");
  const starts = known.filter(({ time }) => Math.abs(now - time) < HOUR);
  const same = starts.filter((start) => start.reason === reason);
  const last = same.at(-1);
  if (last && Math.abs(now - last.time) < PAUSE * 2 ** (same.length - 1)) return false;
  storage.set(KEY, JSON.stringify([...starts, { reason, time: now }]));
  return true;
}

/** Brings a script to the browser's store, from where no cut can take it. Some failures don't name theirs. */
async function isStored(failure: string) {
  const [address] = /https?:\S+/.exec(failure) ?? [];
  if (!address) return false;
  try {
    const answer = await fetch(address, { signal: AbortSignal.timeout(LONGEST) });
    await answer.arrayBuffer();
    return answer.ok;
  } catch {
    return false;
  }
}

/** What a page tells of its build: the name of its first script, and a mark of all tables, texts and pictures. */
const SIGNS = { "script[type=module]": "src", html: "data-resources" };

/**
 * Whether there is a new build by now, which changes one of its signs. Nobody knows while nothing can be reached, or
 * another page answers in place of the game, such as the one that asks for a network's password.
 */
async function isPageOld() {
  const own = Object.entries(SIGNS).map(([place, sign]) => document.querySelector(place)?.getAttribute(sign));
  try {
    const answer = await fetch(location.href, { cache: "no-store", signal: AbortSignal.timeout(PATIENCE) });
    const page = answer.ok ? await answer.text() : "";
    if (own.every((sign) => page.includes(sign ?? ""))) return false;
    return page.includes('type="module"') || undefined;
  } catch {
    return undefined;
  }
}
