import { clock } from "../clock";

/** Browsers from before autumn 2026 remember a script that failed as long as the page lives. */
const MOST_FAILURES = 3;

/** Milliseconds. What failed longer ago has nothing to do with what fails now. */
const MEMORY = 600_000;

/** Starts the page again when a script that comes by need doesn't come any more. */
export class LostScripts {
  /** When they happened, by what the browser says of them. Most browsers name the script. */
  private readonly failures = new Map<string, number[]>();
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
    const now = clock.steady();
    const times = (this.failures.get(failure) ?? []).filter((time) => now - time < MEMORY);
    this.failures.set(failure, [...times, now]);
    if (times.length + 1 === MOST_FAILURES) this.startAgain("line");
  }
}

async function fetchPage() {
  try {
    const answer = await fetch(location.href, { cache: "no-store" });
    return answer.ok ? await answer.text() : undefined;
  } catch {
    return undefined;
  }
}
