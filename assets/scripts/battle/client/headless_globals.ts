import type { FightingPlayer } from "./client_base";

/** What the host of clients without a picture shares with them. The app has none of it. */
interface HeadlessGlobals {
  GlobalDict?: {
    /** The guild war to join. */
    TESTGVG?: number;
    /** By client id: players who have founded a guild. */
    GVG?: Record<number, FightingPlayer | undefined>;
  };
  login_req_num?: number;
  login_suc_num?: number;
  /** Of the edition that the clients pass for. */
  appClientId?: number;
}

export const host = globalThis as HeadlessGlobals;
