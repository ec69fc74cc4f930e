import { Emitter } from "../emitter";

/** "lan" stands for every network that costs nothing by the megabyte. */
export type NetworkKind = "lan" | "mobile" | "none";

interface PageConnection {
  onLine?: boolean;
  connection?: { type?: string };
}

/** Milliseconds that the page may take to answer before a new start. */
const PATIENCE = 5000;

/** The phone app and the system around the game. Tests put their own functions in place. */
export const host = {
  /** Of the game's texts: the app speaks it, too. */
  language: "en",

  /** The player leaves the game only to begin anew: a closed one would wait for him. */
  isWantedBack: false,

  /**
   * Calls a static method of the app with texts. It returns nothing: answers come later, if at all, through the
   * global object that the platform's code names. Without an app nobody hears it.
   */
  call(_type: string, _method: string, ..._texts: string[]) {},

  network(): NetworkKind {
    const { onLine = true, connection }: PageConnection = globalThis.navigator ?? {};
    if (!onLine) return "none";
    return connection?.type === "cellular" ? "mobile" : "lan";
  },

  /** Opens a page beside the game. Addresses come from outside too, so nothing but pages is opened. */
  openAddress(address: string) {
    if (/^https?:\/\//i.test(address)) globalThis.open?.(address, "_blank", "noopener,noreferrer");
  },

  /** Where the page can't be had now, the browser would leave one of its own in place of the game. */
  restart() {
    const { location, startAgain } = globalThis;
    if (!location) return;
    const wait = () => startAgain("line");
    const asked = fetch(location.href, { cache: "no-store", signal: AbortSignal.timeout(PATIENCE) });
    asked.then(({ ok }) => (ok ? location.reload() : wait()), wait);
  },
};

/** "show" and "hide" as the game comes into view and leaves it, "error" with what nobody caught. */
export const hostEvents = new Emitter();
