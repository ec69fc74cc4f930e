import { clock } from "../clock";
import { storage } from "../storage";

const KEY = "lost_scripts";

/** Browsers from before autumn 2026 remember a script that failed as long as the page lives. */
const MOST_FAILURES = 3;

/** Milliseconds. What failed longer ago has nothing to do with what fails now. */
const MEMORY = 600_000;

/** Starts the page again when a script that comes by need doesn't come any more. */
export class LostScripts {
  private asking = false;

  constructor(private readonly startAgain: (reason: "line" | "version") => void) {}

  /** Many can fail at once, and count as one. */
  async onLost(failure: string) {
    if (this.asking) return;
    this.asking = true;
    const page = await fetchPage();
    this.asking = false;
    // While nothing can be reached, nothing is wrong with the script.
    if (page === undefined) return;
    const own = document.querySelector("script[type=module]")?.getAttribute("src") ?? "";
    // A new build names its scripts anew, and takes the old ones away.
    if (!page.includes(own)) return this.startAgain("version");
    if (countFailures(failure) === MOST_FAILURES) this.startAgain("line");
  }
}

/**
 * By what the browser says of them: most browsers name the script. The count outlives the page: a script that a new
 * start doesn't bring either must not start the page for ever.
 */
function countFailures(failure: string) {
  const now = clock.now();
  const all: [failure: string, time: number][] = JSON.parse(storage.get(KEY) ?? "[]");
  const recent = [...all.filter(([, time]) => Math.abs(now - time) < MEMORY), [failure, now]];
  storage.set(KEY, JSON.stringify(recent));
  return recent.filter(([other]) => other === failure).length;
}

async function fetchPage() {
  try {
    const answer = await fetch(location.href, { cache: "no-store" });
    return answer.ok ? await answer.text() : undefined;
  } catch {
    return undefined;
  }
}
