import { Emitter } from "../emitter";

/** "lan" stands for every network that costs nothing by the megabyte. */
export type NetworkKind = "lan" | "mobile" | "none";

interface PageConnection {
  onLine?: boolean;
  connection?: { type?: string };
}

/** The phone app and the system around the game. Tests put their own functions in place. */
export const host = {
  /** Of the game's texts: the app speaks it, too. */
  language: "en",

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

  restart() {
    globalThis.location?.reload();
  },
};

/** "show" and "hide" as the game comes into view and leaves it, "error" with what nobody caught. */
export const hostEvents = new Emitter();
