import type { GameMap, GameObjectMap } from "#scripts/entity/game_map";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { GameGoods } from "#scripts/entity/roster_records";
import { Code, RequestError, requireInteger, requireIntegers } from "../request_error";
import { isUnlocked } from "../unlocks";

/** Items of a kind, and which of them is worn in which slot. */
export interface GearSlots {
  record: GamePlayer;
  owned: GameObjectMap<GameGoods>;
  worn: GameMap;
  /** Unlock key of a slot, without its number. */
  unlockKeyPrefix: string;
}

/** Puts an item into a slot, or empties the slot for item 0. An item that is already worn moves. */
export function wear({ record, owned, worn, unlockKeyPrefix }: GearSlots, item: unknown, position: unknown) {
  const id = requireInteger(item);
  const slot = requireInteger(position);
  if (!isUnlocked(record, unlockKeyPrefix + slot)) throw new RequestError(Code.Locked);
  if (id && !owned.get(id)) throw new RequestError(Code.IllegalParameter);
  for (const other of worn.keys()) if (id && worn.get(other) === id) worn.add(other, 0);
  worn.add(slot, id);
}

/** Fills the slots in order. Those after a locked one stay as they are. */
export function fillSlots({ record, owned, worn, unlockKeyPrefix }: GearSlots, items: unknown) {
  const ids = requireIntegers(items);
  const isValid = new Set(ids).size === ids.length && ids.every((id) => owned.get(id));
  if (!isValid) throw new RequestError(Code.IllegalParameter);
  for (let slot = 1; isUnlocked(record, unlockKeyPrefix + slot); slot++) worn.add(slot, ids[slot - 1] ?? 0);
}
