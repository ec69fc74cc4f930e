import { countItem, give } from "#server/game/bag";
import type { Player } from "#server/game/player";

/** Converts spare copies of costumes to gems. Versions before 25 December 2026 left them in the bag. */
export function settle({ record }: Player) {
  for (const id of record.FashionMgr.Fashions.keys().map(Number)) {
    const count = countItem(record, id);
    if (count <= 0) continue;
    record.BagManager.remove(id);
    give(record, [{ itemId: id, count }]);
  }
}
