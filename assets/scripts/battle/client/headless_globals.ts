import type { FightingPlayer } from "./client_base";

/**
 * Globals through which headless clients and the program that runs them share data. The app has none of them.
 */
interface HeadlessGlobals {
  GlobalDict?: {
    /** The guild war to join. */
    TESTGVG?: number;
    /** Players who have founded a guild or were already in one, by client ID. */
    GVG?: Record<number, FightingPlayer | undefined>;
  };
  login_req_num?: number;
  login_suc_num?: number;
  /** ID of the app that the clients claim to be when they log in. */
  appClientId?: number;
}

export const host = globalThis as HeadlessGlobals;
