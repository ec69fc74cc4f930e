import type { GamePlayer } from "#scripts/entity/game_player";
import { countItem } from "../bag";
import { tables } from "../tables";

export const VIP_EXPERIENCE_ID = 11190101;

const levels = Object.values(tables.NewVIPData.getAll());

/**
 * Returns the row of the player's VIP level. The first matching row counts, because the last level has a
 * lower limit than the one before.
 */
export function getVipLevelRow(record: GamePlayer) {
  const experience = countItem(record, VIP_EXPERIENCE_ID);
  return levels.find((row) => experience < row.Exp) ?? levels[levels.length - 1];
}
