import { runExclusively } from "#scripts/protocol/run_exclusively";

interface UpgradeRow {
  requestLevels(): Promise<void>;
}

/** Rows with levels that haven't been requested from the server yet. */
const waiting = new Set<UpgradeRow>();

/**
 * Requests the bought levels, one row after the other. Each request waits for the last response, because it
 * counts from the level that the server has confirmed. Levels bought in the meantime are requested together.
 */
export function queueLevelRequest(row: UpgradeRow) {
  waiting.add(row);
  return runExclusively(waiting, async () => {
    for (const next of waiting) {
      waiting.delete(next);
      await next.requestLevels();
    }
  });
}
