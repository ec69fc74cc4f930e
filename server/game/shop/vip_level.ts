import type { GamePlayer } from "#scripts/entity/game_player";
import { countItem } from "../bag";
import { tables } from "../tables";

export const VIP_EXPERIENCE_ID = 11190101;
/** Key of the setting that hides a player's VIP level. Its value is 0 while the level is shown. */
const HIDE_VIP_KEY = 3001;

const levels = Object.values(tables.NewVIPData.getAll());

/**
 * Returns the row of the player's VIP level. The first matching row counts, because the last level has a
 * lower limit than the one before.
 */
export function getVipLevelRow(record: GamePlayer) {
  const experience = countItem(record, VIP_EXPERIENCE_ID);
  return levels.find((row) => experience < row.Exp) ?? levels[levels.length - 1];
}

/** Returns the VIP level that others see; 0 if the player hides it. */
export const getShownVipLevel = (record: GamePlayer) =>
  record.PersistDataManager.get(HIDE_VIP_KEY)?.CurrValue ? 0 : getVipLevelRow(record).Level;
