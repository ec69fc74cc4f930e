import { Log } from "#scripts/client_core/reports/log";

/** Logs an error inside a fight, so that the fight can go on. */
export function reportBattleError(error: unknown) {
  Log.e("[Fight]", error instanceof Error ? (error.stack ?? error.message) : String(error));
}
