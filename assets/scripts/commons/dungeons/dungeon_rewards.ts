import { ConfigLoad } from "#scripts/game_data/config_load";
import type { ItemCounts } from "#scripts/protocol/message_fields";

export interface DungeonReward {
  /** Its quality. */
  index: number;
  item: number;
  count: number;
}

/** How often a level that was won before is to be won again at once. */
export interface Sweep {
  Id: number;
  Level: number;
  SweepCount: number;
}

/** What a won or swept dungeon has paid: counts by item. */
export function readUpdate(update: ItemCounts | undefined): DungeonReward[] {
  return Object.entries(update ?? {})
    .map(([id, count]) => ({
      index: ConfigLoad.ItemConfigData.getItemQuality(Number(id)),
      item: Number(id),
      count,
    }))
    .sort((a, b) => a.item - b.item);
}
