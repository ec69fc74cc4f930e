import type { GamePlayer } from "#scripts/entity/game_player";
import type { ConfigLoadEntries } from "../config_load";
import { ItemType } from "../tables/item_config_data";
import { type ItemCount, parseItems } from "../tables/items";

/*
 * Costumes and permanent decorations are only owned once. Further copies are useless, so they are converted
 * to gems, and no shop sells them. The same goes for senior wings that the player needs for no further star.
 */

type Tables = Pick<
  ConfigLoadEntries,
  | "BoxConfigData"
  | "BoxRewardConfigData"
  | "DecorationConfigData"
  | "ExchangeGoodsConfigData"
  | "GlobalConfigData"
  | "ItemConfigData"
  | "SeniorMountConfigData"
  | "SeniorWingConfigData"
  | "WingsAttributeConfigData"
>;

const GEM_ID = 11011001;
/** Row of `GlobalConfigData` with the gems for a further copy of a costume, by quality: "4,3000|5,5000". */
const COSTUME_VALUES_ROW = 6006;
/** Row of `GlobalConfigData` with the gems for a further copy of a decoration, by quality: "3,200|4,300". */
const DECORATION_VALUES_ROW = 6007;
/** Row of `GlobalConfigData` with the gems for a senior wing that is of no more use, by quality: "7,1000". */
const SENIOR_WING_VALUES_ROW = 6008;

/**
 * Returns the row with the value of further copies. Undefined for items of which a player can use several.
 */
function findCopyValueRow({ ItemConfigData, DecorationConfigData }: Tables, itemId: number) {
  if (ItemConfigData.getItemType(itemId) === ItemType.Fashion) return COSTUME_VALUES_ROW;
  // The time of a permanent decoration is -1. Items that are not decorations have no row there.
  return (DecorationConfigData.getField(itemId, "time") ?? 1) <= 0 ? DECORATION_VALUES_ROW : undefined;
}

export const isOwnedOnce = (tables: Tables, itemId: number) => findCopyValueRow(tables, itemId) !== undefined;

/** Returns the possible contents of a box; undefined for any other item. */
const findBoxItems = ({ BoxConfigData, BoxRewardConfigData }: Tables, boxId: number) =>
  BoxConfigData.getOne(boxId)?.rewards.map((id) => BoxRewardConfigData.getField(id, "itemId") ?? 0);

/**
 * Whether the player owns an item that is only owned once. A box counts as owned once the player owns
 * everything that it can contain.
 */
export function isPermanentlyOwned(tables: Tables, record: GamePlayer, itemId: number): boolean {
  const contents = findBoxItems(tables, itemId);
  if (contents) return contents.every((id) => isPermanentlyOwned(tables, record, id));
  if (!isOwnedOnce(tables, itemId)) return false;
  const { BagManager, DecorateManager, FashionMgr } = record;
  // Check the bag as well, because a new costume stays there until the player unlocks it, and a new
  // decoration for a moment.
  const isHeld = (BagManager.get(itemId)?.Count ?? 0) > 0;
  return isHeld || Boolean(FashionMgr.Fashions.get(itemId) ?? DecorateManager.Stats.get(itemId));
}

const isSeniorWing = ({ ItemConfigData }: Tables, itemId: number) =>
  ItemConfigData.getItemType(itemId) === ItemType.SeniorWing;

/** Returns the number of copies of a senior wing that the player still needs for all its stars. */
function countMissingWings({ SeniorWingConfigData }: Tables, record: GamePlayer, itemId: number) {
  const star = record.WingsManager.SeniorWings.get(itemId)?.Level ?? 0;
  const neededCount = Object.values(SeniorWingConfigData.getAll())
    .filter(({ SeniorMountGroupId, StarLevel }) => SeniorMountGroupId === itemId && StarLevel > star)
    .flatMap(({ UpgradeItem }) => parseItems(UpgradeItem))
    .reduce((sum, { count }) => sum + count, 0);
  return Math.max(0, neededCount - (record.BagManager.get(itemId)?.Count ?? 0));
}

/**
 * Converts further copies of a costume, permanent decoration or senior wing to gems, if the player has no use
 * for them. Returns any other reward unchanged.
 */
export function convertCopies(tables: Tables, record: GamePlayer, reward: ItemCount): ItemCount[] {
  const { itemId, count } = reward;
  const isWing = isSeniorWing(tables, itemId);
  const row = isWing ? SENIOR_WING_VALUES_ROW : findCopyValueRow(tables, itemId);
  if (!row) return [reward];
  const missingCount = isWing
    ? countMissingWings(tables, record, itemId)
    : Number(!isPermanentlyOwned(tables, record, itemId));
  const usefulCount = Math.min(count, missingCount);
  const worth = getCountByQuality(tables, row, tables.ItemConfigData.getItemQuality(itemId));
  const parts = [
    { itemId, count: usefulCount },
    { itemId: GEM_ID, count: worth * (count - usefulCount) },
  ];
  return parts.filter((part) => part.count > 0);
}

/** Reads the count for a quality from a row of `GlobalConfigData`, such as "A,10|S,10". */
export function getCountByQuality(
  { GlobalConfigData }: Pick<Tables, "GlobalConfigData">,
  row: number,
  quality: string | number,
) {
  const pairs = GlobalConfigData.getString(row).split("|");
  return Number(pairs.find((pair) => pair.startsWith(`${quality},`))?.split(",")[1]) || 0;
}

/** Whether a senior mount has all its stars, so that further copies are useless. */
function hasAllStars({ SeniorMountConfigData }: Tables, { MountMgr }: GamePlayer, itemId: number) {
  const star = MountMgr.MountSkins.get(itemId)?.Level ?? 0;
  return star > 0 && SeniorMountConfigData.getCfgByGroupStar(itemId, star + 1) === undefined;
}

/** Whether a wing has its highest level, so that its fragments and further copies are useless. */
function hasAllLevels(
  { WingsAttributeConfigData: wings }: Tables,
  { WingsManager }: GamePlayer,
  itemId: number,
) {
  const { WingsGroupId = 0 } =
    Object.values(wings.getAll()).find((row) => [row.WingsGroupId, row.DebrisID].includes(itemId)) ?? {};
  const { Level = 0 } = WingsManager.Wings.get(WingsGroupId) ?? {};
  return Level > 0 && wings.getOne(100 * WingsGroupId + Level + 1) === undefined;
}

/** Whether another copy would be useless. A box is useless if all of its contents are. */
function isUseless(tables: Tables, record: GamePlayer, itemId: number): boolean {
  const contents = findBoxItems(tables, itemId);
  if (contents) return contents.every((id) => isUseless(tables, record, id));
  if (isSeniorWing(tables, itemId)) return countMissingWings(tables, record, itemId) === 0;
  return [isPermanentlyOwned, hasAllStars, hasAllLevels].some((test) => test(tables, record, itemId));
}

/**
 * Returns the remaining purchases of an item until the shop is restocked; 0 if another copy would be useless.
 */
export function countPurchasesLeft(tables: Tables, record: GamePlayer, goodsId: number, bought: number) {
  const goods = tables.ExchangeGoodsConfigData;
  const isUseful = goods.getExchangeItems(goodsId).some(({ itemId }) => !isUseless(tables, record, itemId));
  return isUseful ? goods.getLeft(goodsId, bought) : 0;
}
