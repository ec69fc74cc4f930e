import { BonusArea } from "#server/game/bonus";
import { getStarFactor } from "#server/game/growth/gloops";
import type { Player } from "#server/game/player";

declare module "#server/game/player" {
  interface ServerState {
    /** Share by which the player's stars gave more attack before the update; 0 for new players. */
    formerStarBonus?: number;
  }
}

/**
 * Lets players keep their attack, because stars gave more in versions before 2 January 2027. Their properties still
 * contain that version's bonus, until they are updated after this.
 */
export function settle({ record, serverState }: Player) {
  const { MultiArea } = record.AttackProp;
  const storedFactor = 1 + (MultiArea.get(BonusArea.Stars) ?? 0);
  serverState.formerStarBonus ??= Math.max(0, storedFactor / getStarFactor(record) - 1);
  // Add it again if the host has gone back to such a version for a while, which removes it.
  if (serverState.formerStarBonus > 0) MultiArea.add(BonusArea.FormerStars, serverState.formerStarBonus);
}
