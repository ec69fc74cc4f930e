import { GameEntity } from "#scripts/entity/game_entity";
import { type Snapshot, toSnapshot } from "#scripts/entity/tracked_object";
import { parseRewards, type RewardEntry, type RewardSource } from "#scripts/global/items/reward_entry";

export interface FoundItem extends RewardEntry {
  /** Item type, as sent by the server. */
  type?: number;
}

/** Reads rewards, which arrive as a list, as a map from item ID to count, or as serialized item records. */
export function parseFoundItems(rewards: unknown): FoundItem[] {
  if (Array.isArray(rewards)) return parseRewards(rewards as RewardSource[]);
  return Object.entries(toSnapshot(rewards)).map(([id, value]) => {
    if (typeof value !== "object") return { item: Number(id), count: Number(value) };
    const item = new GameEntity.GameItem();
    item.MsgReadFromBuffer(value as Snapshot);
    return { item: item.ItemId, count: Number(item.Count), type: item.ItemType };
  });
}
