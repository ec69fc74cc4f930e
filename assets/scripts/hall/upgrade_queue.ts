import { runExclusively } from "#scripts/protocol/run_exclusively";

interface UpgradeRow {
  requestLevels(): Promise<void>;
}

/** Rows with levels that haven't been requested from the server yet. */
const waiting = new Set<UpgradeRow>();

/**
 * Requests the levels of one row after the other, because a response doesn't include later taps on any row.
 * On a slow connection those taps wait, and each row requests its own together.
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
