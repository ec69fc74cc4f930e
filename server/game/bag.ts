import { GameEntity } from "#scripts/entity/game_entity";
import type { GameObjectMap } from "#scripts/entity/game_map";
import type { GamePlayer } from "#scripts/entity/game_player";
import { encodeSnapshot } from "#scripts/entity/snapshot_codec";
import { convertCopies, getCountByQuality } from "#scripts/game_data/rules/possessions";
import { ItemType } from "#scripts/game_data/tables/item_config_data";
import type { ItemCount } from "#scripts/game_data/tables/items";
import { isAutoOpened, rollBoxContents } from "./boxes";
import type { Handlers } from "./handler";
import { advanceQuests } from "./quest_progress";
import { Code, RequestError, requireInteger } from "./request_error";
import { noteSpending } from "./spending";
import { gloopBook, tables } from "./tables";

/** Counts by item ID. Most responses carry rewards in this form. */
export type Rewards = Record<number, number>;

export type ItemMap = GameObjectMap<InstanceType<typeof GameEntity.GameGoods>>;

/** Maps of items that aren't stored in the bag, by type. */
const itemMaps: Partial<Record<ItemType, (record: GamePlayer) => ItemMap>> = {
  [ItemType.equip]: (record) => record.EquipManager.Equips,
  [ItemType.partner]: (record) => record.PartnerManager.Partners,
  [ItemType.skill]: (record) => record.SkillManager.Skills,
  [ItemType.Artifact]: (record) => record.ArtifactManager.Artifacts,
  [ItemType.Mount]: (record) => record.MountMgr.MountSkins,
};

/**
 * Types of items that have a level. The first copy is the item itself, and further copies are used up to
 * raise its level.
 */
const TYPES_WITH_LEVELS: readonly (number | null)[] = [ItemType.equip, ItemType.partner, ItemType.skill];

export const countItem = (record: GamePlayer, itemId: number) => record.BagManager.get(itemId)?.Count ?? 0;

/** Takes the whole price, or throws and takes nothing. A price may contain the same item twice. */
export function pay(record: GamePlayer, price: readonly ItemCount[]) {
  const costs = Object.entries(sumItems(price)).map(([id, count]) => ({ itemId: Number(id), count }));
  // A mistake in a table can make a count NaN. Refuse such a price.
  if (costs.some(({ itemId, count }) => !(countItem(record, itemId) >= count)))
    throw new RequestError(Code.TooFewItems);
  for (const { itemId, count } of costs) {
    if (count <= 0) continue;
    getOrCreateStack(record, itemId).Count -= count;
    advanceQuests(record, "use_designated_itemId", count, itemId);
    noteSpending(record, itemId, count);
  }
}

/**
 * Gives items to a player, and returns what the player has received: boxes without a choice are replaced by
 * their contents, and useless copies of costumes, permanent decorations and senior wings by gems. Further
 * copies of gloops and wings are stored as fragments, but returned unchanged.
 */
export function give(record: GamePlayer, items: readonly ItemCount[]): Rewards {
  const rewards: Rewards = {};
  for (const item of items.flatMap((each) => unpackBox(record, each))) {
    // Skip NaN, which would stay in the bag for good.
    if (!(item.count > 0)) continue;
    // Convert one after the other: if the same item comes twice, the second one is already a copy.
    for (const { itemId, count } of convertCopies(tables, record, item)) {
      store(record, itemId, count);
      rewards[itemId] = (rewards[itemId] ?? 0) + count;
    }
  }
  return rewards;
}

/** Returns the contents of a box without a choice. Any other item is returned unchanged. */
function unpackBox(record: GamePlayer, item: ItemCount): ItemCount[] {
  if (!isAutoOpened(item.itemId)) return [item];
  return rollBoxContents(record, item.itemId, item.count).flatMap((inner) => unpackBox(record, inner));
}

function store(record: GamePlayer, itemId: number, count: number) {
  const type = tables.ItemConfigData.getItemType(itemId);
  const itemMap = itemMaps[type as ItemType]?.(record);
  if (itemMap) return addToMap(itemMap, itemId, count, TYPES_WITH_LEVELS.includes(type));
  if (type === ItemType.Wing) return storeWing(record, itemId, count);
  const gloop = type === ItemType.Hero ? findGloop(itemId) : undefined;
  if (!gloop) {
    getOrCreateStack(record, itemId).Count += count;
    return;
  }
  const spare = record.GloopManager.get(gloop.ID) ? count : count - 1;
  if (spare < count) addGloop(record, gloop.ID);
  if (spare > 0) getOrCreateStack(record, gloop.fragmentID).Count += spare * getFragmentCount(gloop.quality);
}

/**
 * Stores a wing. A player has each wing only once: further copies turn into the fragments that would unlock
 * it.
 */
function storeWing(record: GamePlayer, itemId: number, count: number) {
  const { Wings } = record.WingsManager;
  const isNew = !Wings.get(itemId);
  Wings.getOrCreate(itemId, { ID: itemId, Level: 1 });
  const row = tables.WingsAttributeConfigData.getOne(100 * itemId);
  const spareCount = count - Number(isNew);
  if (row && spareCount > 0) getOrCreateStack(record, row.DebrisID).Count += spareCount * row.CostCount;
}

function addToMap(itemMap: ItemMap, itemId: number, count: number, isLevelled: boolean) {
  const ownedItem = itemMap.get(itemId);
  const Level = isLevelled ? 1 : 0;
  if (ownedItem) ownedItem.Count += count;
  else itemMap.getOrCreate(itemId, { ID: itemId, Level, Count: count - Level });
}

export function getOrCreateStack(record: GamePlayer, itemId: number) {
  const existing = record.BagManager.get(itemId);
  if (existing) return existing;
  const stack = createStack(itemId, 0);
  record.BagManager.add(itemId, stack);
  return stack;
}

export function createStack(itemId: number, count: number) {
  const stack = new GameEntity.GameItem();
  stack.ItemId = itemId;
  stack.Count = count;
  stack.ItemType = tables.ItemConfigData.getItemType(itemId) ?? 0;
  return stack;
}

const findGloop = (itemId: number) =>
  Object.values(gloopBook.getAll()).find((gloop) => gloop.noumenonId === itemId);

export const addGloop = ({ GloopManager }: GamePlayer, id: number) =>
  GloopManager.getOrCreate(id, { ID: id, Level: 1 });

/** Returns the player's gloop with the ID from a request. Throws if they don't own it. */
export function requireGloop({ GloopManager }: GamePlayer, value: unknown) {
  const gloop = GloopManager.get(requireInteger(value));
  if (!gloop) throw new RequestError(Code.GloopNotOwned);
  return gloop;
}

/** Returns the number of fragments that a gloop of this quality is worth. */
export const getFragmentCount = (quality: string) => getCountByQuality(tables, 6005, quality);

export const sumItems = (items: readonly ItemCount[]): Rewards =>
  sumRewards(items.map(({ itemId, count }) => ({ [itemId]: count })));

export function sumRewards(rewards: readonly Rewards[]): Rewards {
  const sum: Rewards = {};
  for (const [id, count] of rewards.flatMap(Object.entries<number>)) sum[+id] = (sum[+id] ?? 0) + count;
  return sum;
}

/** Encodes rewards as a separate snapshot: item stacks by ID. */
export function encodeStacks(rewards: Rewards) {
  const stacks = Object.entries(rewards).map(([id, count]) => [
    id,
    createStack(Number(id), count).MsgWriteAll(),
  ]);
  return encodeSnapshot(Object.fromEntries(stacks));
}

export const handlers: Handlers = {
  /** Opens boxes with a choice. All others open when they are received. */
  OpenItemBox({ record }, { boxId, count, itemId }) {
    const box = { itemId: requireInteger(boxId), count: requireInteger(count) };
    if (countItem(record, box.itemId) < box.count) throw new RequestError(Code.TooFewItems);
    const contents = rollBoxContents(record, box.itemId, box.count, requireInteger(itemId));
    pay(record, [box]);
    give(record, contents);
  },
};
