import type { Player } from "#server/game/player";
import { tables } from "#server/game/tables";

/** Number of draws that guaranteed the chosen legend in versions before 2 January 2027. */
const OLD_GUARANTEE = 100;

/**
 * Lets a count that began in such a version end when it would have ended there: the same number of draws remains
 * until the guarantee. Runs once per player.
 */
export function settle({ record: { LegendGloopDrawManager: draws } }: Player) {
  if (draws.IsCountAdjusted) return;
  draws.IsCountAdjusted = 1;
  const { GuaranteeItem, ChooseGuaranteeCount: count } = draws;
  const guarantee = tables.LegendDrawCardData.getOne(GuaranteeItem)?.guarantee ?? 0;
  // After a return to the older version, the count may already be adjusted.
  if (count > 0 && count < OLD_GUARANTEE && guarantee > OLD_GUARANTEE)
    draws.ChooseGuaranteeCount += guarantee - OLD_GUARANTEE;
}
