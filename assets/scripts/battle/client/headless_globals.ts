import type { FightingPlayer } from "./client_base";

/** Globals that the host shares with its headless clients. The app has none of them. */
interface HeadlessGlobals {
  GlobalDict?: {
    /** The guild war to join. */
    TESTGVG?: number;
    /** Players who have founded a guild, by client ID. */
    GVG?: Record<number, FightingPlayer | undefined>;
  };
  login_req_num?: number;
  login_suc_num?: number;
  /** App edition that the clients report to the server. */
  appClientId?: number;
}

export const host = globalThis as HeadlessGlobals;
