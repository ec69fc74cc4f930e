import { ItemType } from "#scripts/game_data/tables/item_config_data";
import { GEM_ID } from "#server/game/items";
import { gloopBook, loadedTables, tables } from "#server/game/tables";
import type { AutoPlayer } from "./auto_player";

const SADDLE_ID = 11016002;
const MOUNT_FEED_ID = 11016001;
const CROWN_ID = 11012002;
/** Enough for the next stars of several heroes. */
const CROWNS_TO_KEEP = 400;
const SAVING_DAYS = 20;
/** Number of days for which players save up for costumes and decorations. */
const SAVING_DAYS_FOR_COSMETICS = 40;
/** Progress value for items that the player doesn't have yet. It sorts before all others. */
const MISSING_PROGRESS = Number.NEGATIVE_INFINITY;
/** Progress value for items that are of no more use. It sorts after all others. */
const USELESS_PROGRESS = Number.POSITIVE_INFINITY;

const wingByFragment = new Map(
  (loadedTables.WingsAttributeConfigData ?? []).map(({ DebrisID, WingsGroupId }) => [DebrisID, WingsGroupId]),
);
const heroes = Object.values(gloopBook.getAll());
const promotions = tables.GloopPromoteConfigData;

/** Returns the number of fragments that all further stars of a gloop cost. */
const countFragmentsAhead = (quality: string, star: number) =>
  Array.from({ length: promotions.getMaxStar(quality) - star }, (_, step) =>
    promotions.getFragmentConsume(quality, star + step + 1),
  ).reduce((sum, count) => sum + count, 0);

const getBoxItems = (boxId: number) =>
  (tables.BoxConfigData.getField(boxId, "rewards") ?? []).map(
    (reward) => tables.BoxRewardConfigData.getField(reward, "itemId") ?? 0,
  );
const isCostume = (item: number) =>
  Boolean(tables.FashionConfigData.getOne(item) ?? tables.DecorationConfigData.getOne(item));
const isCosmetic = (item: number) => isCostume(item) || getBoxItems(item).some(isCostume);

const isMountGrown = ({ record: { MountMgr } }: AutoPlayer) =>
  tables.BaseMountConfigData.getCfgByStateAndLevel(MountMgr.MountTier, MountMgr.MountLevel)?.isMaxLevel === 1;

/**
 * Returns how far the player has developed what an item is used for. Players choose the item with the least
 * progress.
 */
function getProgress(me: AutoPlayer, item: number): number {
  const { record } = me;
  if (item === MOUNT_FEED_ID) return isMountGrown(me) ? USELESS_PROGRESS : 0;
  const hero = heroes.find(({ noumenonId, fragmentID }) => noumenonId === item || fragmentID === item);
  if (hero) {
    const ownedHero = record.GloopManager.get(hero.ID);
    if (!ownedHero) return MISSING_PROGRESS;
    const needed = countFragmentsAhead(hero.quality, ownedHero.Star) - me.getItemCount(hero.fragmentID);
    return needed > 0 ? -needed : USELESS_PROGRESS;
  }
  const wing = wingByFragment.get(item) ?? item;
  if (tables.WingsAttributeConfigData.getOne(100 * wing)) {
    const { Level = 0 } = record.WingsManager.Wings.get(wing) ?? {};
    return tables.WingsAttributeConfigData.getOne(100 * wing + Level + 1) ? Level : USELESS_PROGRESS;
  }
  if (isCostume(item))
    return record.FashionMgr.Fashions.get(item) || record.DecorateManager.Stats.get(item)
      ? USELESS_PROGRESS
      : 0;
  switch (tables.ItemConfigData.getItemType(item)) {
    case ItemType.equip:
      return record.EquipManager.Equips.get(item)?.Level ?? 0;
    case ItemType.skill:
      return record.SkillManager.Skills.get(item)?.Level ?? 0;
    case ItemType.partner:
      return record.PartnerManager.Partners.get(item)?.Level ?? 0;
    case ItemType.Artifact:
      return record.ArtifactManager.Artifacts.get(item)?.Count ?? 0;
    case ItemType.Mount:
      return record.MountMgr.MountSkins.get(item)?.Level ?? 0;
    default:
      return 0;
  }
}

/**
 * Compares two numbers. Equal ones are checked first, because the difference of two infinities would be NaN.
 */
const compare = (a: number, b: number) => (a === b ? 0 : a - b);

const isUseless = (me: AutoPlayer, item: number): boolean =>
  getBoxItems(item).length > 0 && tables.BoxConfigData.getField(item, "type") === "optional"
    ? getBoxItems(item).every((inside) => isUseless(me, inside))
    : getProgress(me, item) === USELESS_PROGRESS;

/**
 * Opens boxes from which the player selects an item. Selects the one with the least progress, and of equal
 * ones the most expensive. Leaves a box closed if none of its items is useful.
 */
export function openBoxes(me: AutoPlayer) {
  for (const { ID: boxId, type } of Object.values(tables.BoxConfigData.getAll())) {
    if (type !== "optional") continue;
    while (me.getItemCount(boxId) > 0) {
      const choice = getBoxItems(boxId).reverse();
      choice.sort((a, b) => compare(getProgress(me, a), getProgress(me, b)));
      if (isUseless(me, choice[0]) || !me.tryRequest("OpenItemBox", { boxId, count: 1, itemId: choice[0] }))
        break;
    }
  }
}

/**
 * Spends everything but gems, which are kept for summons. First buys costumes and decorations, beginning with
 * the cheapest, then the rest, beginning with the most expensive. Saves up some days for expensive items.
 */
export function buyItems(me: AutoPlayer) {
  const { ExchangeGoodsConfigData: goods } = tables;
  const { ShopMgr } = me.record;
  const offers = (loadedTables.ExchangeStoreConfigData ?? [])
    .filter(({ ID: ShopId }) => me.tryRequest("ShopMainInfo", { ShopId }))
    .flatMap(({ ID: ShopId, goodsID }) =>
      goodsID.map((GoodsId) => {
        const stock = ShopMgr.get(ShopId)?.CircleStats.get(GoodsId);
        const [{ itemId }] = goods.getExchangeItems(GoodsId);
        return {
          ShopId,
          GoodsId,
          itemId,
          currency: goods.getCostItem(GoodsId)?.itemId ?? GEM_ID,
          price: goods.getPrice(GoodsId, stock?.RandomDiscount ?? 1),
          left: goods.getLeft(GoodsId, stock?.CircleBuyCount ?? 0),
          isCosmeticItem: isCosmetic(itemId),
        };
      }),
    )
    .sort(
      (a, b) =>
        Number(b.isCosmeticItem) - Number(a.isCosmeticItem) ||
        (a.isCosmeticItem ? a.price - b.price : b.price - a.price),
    );
  const savedCurrencies = new Set([GEM_ID]);
  // Keep the saddles until the mounts are fully grown, because mounts need them.
  if (!isMountGrown(me)) savedCurrencies.add(SADDLE_ID);
  if (me.getItemCount(CROWN_ID) < CROWNS_TO_KEEP) savedCurrencies.add(CROWN_ID);
  for (const { ShopId, GoodsId, itemId, currency, price, left, isCosmeticItem } of offers) {
    if (savedCurrencies.has(currency) || left === 0 || isUseless(me, itemId)) continue;
    const ExcahngeCount = Math.min(left, isCosmeticItem ? 1 : Math.floor(me.getItemCount(currency) / price));
    const isBought =
      ExcahngeCount > 0 &&
      me.getItemCount(currency) >= price &&
      me.tryRequest("ShopExchange", { ShopId, GoodsId, ExcahngeCount });
    const days = isCosmeticItem ? SAVING_DAYS_FOR_COSMETICS : SAVING_DAYS;
    if ((!isBought || ExcahngeCount < left) && price < days * me.getDailyIncome(currency))
      savedCurrencies.add(currency);
  }
}
