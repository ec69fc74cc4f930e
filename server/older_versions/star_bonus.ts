import { BonusArea } from "#server/game/bonus";
import { getStarFactor } from "#server/game/growth/gloops";
import type { Player } from "#server/game/player";

/**
 * Lets players keep their attack, because stars gave more in versions before 2 January 2027. Their properties still
 * contain that version's bonus, until they are updated after this. Runs once per player, and sets 1 for new ones.
 */
export function settle({ record }: Player) {
  if (record.StarAttackFactor) return;
  const storedFactor = 1 + (record.AttackProp.MultiArea.get(BonusArea.Stars) ?? 0);
  record.StarAttackFactor = Math.max(1, storedFactor / getStarFactor(record));
}
