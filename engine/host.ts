import { Emitter } from "./emitter";

/** "lan" stands for every connection that the browser doesn't report as mobile. */
export type NetworkKind = "lan" | "mobile" | "none";

interface PageConnection {
  onLine?: boolean;
  connection?: { type?: string };
}

/** Maximum number of milliseconds to wait for the page's response before a restart. */
const TIMEOUT_MS = 5000;

/** The phone app and the system around the game. Tests replace these functions. */
export const host = {
  /** Language of the game's texts, which the app also uses. */
  language: "en",

  /** Whether the game restarts right after it quits. Otherwise it waits for the player. */
  restartsAfterExit: false,

  /** Work of the phone app that a restart waits for, such as signing the player out. */
  unfinishedWork: Promise.resolve() as Promise<unknown>,

  /**
   * Calls a static method of the phone app with string arguments. It returns nothing: results come later, if
   * at all, through a global object, such as `and`. Without an app, nothing happens.
   */
  call(_type: string, _method: string, ..._texts: string[]) {},

  getNetworkKind(): NetworkKind {
    const { onLine = true, connection }: PageConnection = globalThis.navigator ?? {};
    if (!onLine) return "none";
    return connection?.type === "cellular" ? "mobile" : "lan";
  },

  /** Opens a web page beside the game. The address may come from outside, so it must be http or https. */
  openAddress(address: string) {
    if (/^https?:\/\//i.test(address)) globalThis.open?.(address, "_blank", "noopener,noreferrer");
  },

  /** Reloads the page. Waits if it can't be reached, because the browser would show an error page instead. */
  restart() {
    const { location, reloadWhenOnline } = globalThis;
    if (!location) return;
    const wait = () => reloadWhenOnline("line");
    const request = () =>
      fetch(location.href, { cache: "no-store", signal: AbortSignal.timeout(TIMEOUT_MS) });
    host.unfinishedWork.then(request).then(({ ok }) => (ok ? location.reload() : wait()), wait);
  },
};

/** Emits "show" and "hide" when the game becomes visible or hidden, and "error" for uncaught errors. */
export const hostEvents = new Emitter();
