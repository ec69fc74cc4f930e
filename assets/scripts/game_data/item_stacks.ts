import { GameEntity } from "#scripts/entity/game_entity";
import { type Snapshot, toSnapshot } from "#scripts/entity/tracked_object";

export interface ItemStack {
  ItemId: number;
  Count: number | bigint;
}

/** Reads the items in a response: a map from item ID to either a count or an item record. */
export function parseItemStacks(items: unknown): ItemStack[] {
  return Object.entries(toSnapshot(items)).map(([id, value]) => {
    if (typeof value !== "object" || value === null) return { ItemId: Number(id), Count: Number(value) };
    const item = new GameEntity.GameItem();
    item.MsgReadFromBuffer(value as Snapshot);
    return item;
  });
}
