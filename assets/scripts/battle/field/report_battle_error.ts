import { Log } from "#scripts/client_core/reports/log";

/** An error inside a fight costs what ran, not the fight. */
export function reportBattleError(error: unknown) {
  Log.e("[Fight]", error instanceof Error ? (error.stack ?? error.message) : String(error));
}
