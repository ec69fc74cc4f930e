import { clock } from "#engine/clock";
import { tabStorage } from "#engine/storage";

const STORAGE_KEY = "lost_scripts";

/**
 * Number of failures after which retrying is no longer enough, because browsers from before autumn 2026 never
 * load a failed script again until the page is reloaded.
 */
const MAX_FAILURES = 3;

/** Milliseconds after which a failure no longer counts. */
const FAILURE_LIFETIME_MS = 600_000;

/**
 * Minimum number of milliseconds between two reloads for the same reason. Doubled for each further reload
 * within an hour.
 */
const MIN_RELOAD_INTERVAL_MS = 60_000;
const HOUR_MS = 3_600_000;

/** Milliseconds to wait for a response, because some connections lose requests. */
const TIMEOUT_MS = 10_000;
/** Milliseconds to wait for a whole script on a slow connection. */
const SCRIPT_TIMEOUT_MS = 60_000;

/** Reloads the page when it is out of date, or when a script that loads on demand keeps failing. */
export class PageReloader {
  private isChecking = false;
  private failures: [failure: string, time: number][] = [];
  private readonly downloadedScripts = new Set<string>();

  /**
   * `waitUntilFree` waits until current notices, fights and dialogs have ended, because an outdated page can still show
   * those.
   */
  constructor(
    /**
     * Reloads the page, either because a script can't be loaded ("line") or because there is a newer build.
     */
    private readonly reload: (reason: "line" | "version") => void,
    private readonly waitUntilFree = async () => {},
  ) {}

  /** Handles a script that failed to load. Failures at the same time count as one. */
  async onScriptFailed(failure: string) {
    if (this.isChecking) return;
    this.isChecking = true;
    const isOld = await isPageOld();
    // Load the new page, because a new build removes the old scripts.
    if (isOld) this.reload("version");
    // Only count failures while the server can be reached. Otherwise, the script isn't the problem.
    if (isOld === false && this.countFailures(failure) >= MAX_FAILURES) await this.recover(failure);
    this.isChecking = false;
  }

  /**
   * Called when the game has connected to the server. By now, the server may have a newer version, whose
   * messages this page can't read.
   */
  async onConnected() {
    if (!(await isPageOld())) return;
    await this.waitUntilFree();
    // Limit reloads, because a proxy may keep returning the old page.
    if (allowReload("version")) this.reload("version");
  }

  /**
   * Downloads a failed script to the browser's cache, where the next attempt finds it. Reloads the page if
   * the download fails, or if the script still fails after a successful one. In the second case, reloads are
   * limited for each script separately.
   */
  private async recover(failure: string) {
    const wasDownloaded = this.downloadedScripts.has(failure);
    if (!wasDownloaded && (await downloadScript(failure))) this.downloadedScripts.add(failure);
    else if (allowReload(wasDownloaded ? failure : "line")) this.reload("line");
  }

  /** Counts failures by the browser's message, which in most browsers contains the script's name. */
  private countFailures(failure: string) {
    const now = clock.steady();
    this.failures = [...this.failures.filter(([, time]) => now - time < FAILURE_LIFETIME_MS), [failure, now]];
    return this.failures.filter(([other]) => other === failure).length;
  }
}

/**
 * Returns whether the page may be reloaded for this reason, and records the reload. The minimum interval
 * grows with each reload, so that a lasting problem causes no endless loop. Each tab has its own limit, because an
 * update concerns all of them.
 */
function allowReload(reason: string) {
  const now = clock.now();
  const pastReloads: { reason: string; time: number }[] = JSON.parse(tabStorage.get(STORAGE_KEY) ?? "[]");
  const recentReloads = pastReloads.filter(({ time }) => Math.abs(now - time) < HOUR_MS);
  const sameReason = recentReloads.filter((start) => start.reason === reason);
  const last = sameReason.at(-1);
  if (last && Math.abs(now - last.time) < MIN_RELOAD_INTERVAL_MS * 2 ** (sameReason.length - 1)) return false;
  tabStorage.set(STORAGE_KEY, JSON.stringify([...recentReloads, { reason, time: now }]));
  return true;
}

/**
 * Downloads a script to the browser's cache, so that a lost connection can't make it fail. Returns false if
 * the download fails, or if the error names no address.
 */
async function downloadScript(failure: string) {
  const [address] = /https?:\S+/.exec(failure) ?? [];
  if (!address) return false;
  try {
    const response = await fetch(address, { signal: AbortSignal.timeout(SCRIPT_TIMEOUT_MS) });
    await response.arrayBuffer();
    return response.ok;
  } catch {
    return false;
  }
}

/**
 * Attributes that identify a build: the name of its first script, and a hash of its tables, texts and images.
 */
const BUILD_ATTRIBUTES = { "script[type=module]": "src", html: "data-resources" };

/**
 * Whether there is a newer build, in which one of the `BUILD_ATTRIBUTES` has changed. Undefined if the server
 * can't be reached, or if another page responds, such as the login page of a public network.
 */
async function isPageOld() {
  const ownValues = Object.entries(BUILD_ATTRIBUTES).map(([selector, attribute]) =>
    document.querySelector(selector)?.getAttribute(attribute),
  );
  try {
    const response = await fetch(location.href, {
      cache: "no-store",
      signal: AbortSignal.timeout(TIMEOUT_MS),
    });
    const page = response.ok ? await response.text() : "";
    if (ownValues.every((value) => page.includes(value ?? ""))) return false;
    return page.includes('type="module"') || undefined;
  } catch {
    return undefined;
  }
}
