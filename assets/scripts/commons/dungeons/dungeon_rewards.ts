import { ConfigLoad } from "#scripts/game_data/config_load";
import type { ItemCounts } from "#scripts/protocol/message_fields";

export interface DungeonReward {
  /** Quality of the item. */
  index: number;
  item: number;
  count: number;
}

/** Request for the rewards of a won level, without a fight and `SweepCount` times in one go. */
export interface Sweep {
  Id: number;
  Level: number;
  SweepCount: number;
}

/** Returns the rewards of a won or swept dungeon, which the server sends as counts by item ID. */
export function toDungeonRewards(update: ItemCounts | undefined): DungeonReward[] {
  return Object.entries(update ?? {})
    .map(([id, count]) => ({
      index: ConfigLoad.ItemConfigData.getItemQuality(Number(id)),
      item: Number(id),
      count,
    }))
    .sort((a, b) => a.item - b.item);
}
