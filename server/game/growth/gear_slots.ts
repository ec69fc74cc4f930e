import type { GameMap, GameObjectMap } from "#scripts/entity/game_map";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { GameGoods } from "#scripts/entity/roster_records";
import { Code, Refusal, whole, wholes } from "../refusal";
import { isUnlocked } from "../unlocks";

/** Items of a kind, and which of them is worn in which slot. */
export interface Wardrobe {
  record: GamePlayer;
  owned: GameObjectMap<GameGoods>;
  worn: GameMap;
  /** Unlock key of a slot, without its number. */
  lock: string;
}

/** Puts an item into a slot. Item 0 empties it. An item that is already worn moves. */
export function wear({ record, owned, worn, lock }: Wardrobe, item: unknown, position: unknown) {
  const id = whole(item);
  const slot = whole(position);
  if (!isUnlocked(record, lock + slot)) throw new Refusal(Code.Locked);
  if (id && !owned.get(id)) throw new Refusal(Code.IllegalParameter);
  for (const other of worn.keys()) if (id && worn.get(other) === id) worn.add(other, 0);
  worn.add(slot, id);
}

/** Fills the slots from the first one on. Those after a locked one stay as they are. */
export function wearAll({ record, owned, worn, lock }: Wardrobe, items: unknown) {
  const ids = wholes(items);
  const isTrue = new Set(ids).size === ids.length && ids.every((id) => owned.get(id));
  if (!isTrue) throw new Refusal(Code.IllegalParameter);
  for (let slot = 1; isUnlocked(record, lock + slot); slot++) worn.add(slot, ids[slot - 1] ?? 0);
}
