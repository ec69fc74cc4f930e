import { existsSync, renameSync, rmSync } from "node:fs";
import { join } from "node:path";

/** Names of the folders in which versions before 2 January 2027 kept the daily copies. */
const WEEKDAYS = ["monday", "tuesday", "wednesday", "thursday", "friday", "saturday", "sunday"];

/**
 * Moves the daily copies of older versions to the folders that take turns now. Otherwise, they would never be replaced,
 * and would keep the data of deleted players. `findOldest` returns the path of the folder that is replaced next.
 */
export function moveWeekdayCopies(copiesFolder: string, findOldest: () => string) {
  for (const name of WEEKDAYS) {
    const copy = join(copiesFolder, name);
    if (!existsSync(copy)) continue;
    const target = findOldest();
    rmSync(target, { recursive: true, force: true });
    renameSync(copy, target);
  }
}
