/** Browsers from before autumn 2026 remember a script that failed as long as the page lives. */
const MOST_FAILURES = 3;

/** Starts the page again when scripts that come by need don't come any more. */
export class LostScripts {
  private failures = 0;
  private asking = false;

  constructor(private readonly startAgain: (reason: "line" | "version") => void) {}

  /** Many can fail at once, and count as one. */
  async onLost() {
    if (this.asking) return;
    this.asking = true;
    const page = await fetchPage();
    this.asking = false;
    // While nothing can be reached, nothing is wrong with the script.
    if (page === undefined) return;
    const own = document.querySelector("script[type=module]")?.getAttribute("src") ?? "";
    // A new build names its scripts anew, and takes the old ones away.
    if (!page.includes(own)) this.startAgain("version");
    else if (++this.failures === MOST_FAILURES) this.startAgain("line");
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
