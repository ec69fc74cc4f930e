import { ConfigLoad } from "#scripts/game_data/config_load";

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
export function readUpdate(update: unknown): DungeonReward[] {
  return Object.entries((update ?? {}) as Record<string, number>)
    .map(([id, count]) => ({
      index: ConfigLoad.ItemConfigData.getItemQuality(Number(id)),
      item: Number(id),
      count: Number(count),
    }))
    .sort((a, b) => a.item - b.item);
}
