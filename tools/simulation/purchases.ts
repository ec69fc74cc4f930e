import { areMet, parseConditions } from "#scripts/commons/shop/conditions";
import type { GamePlayer } from "#scripts/entity/game_player";
import type { CreditPurchase } from "#server/account_service";
import { getNowInSeconds } from "#server/game/days";
import { findPurchase, getProducts, isSoldOut, type Product, products } from "#server/game/shop/products";
import { loadedTables, tables } from "#server/game/tables";
import { isMet, isUnlocked } from "#server/game/unlocks";
import type { AutoPlayer } from "./auto_player";

const DAYS_PER_MONTH = 30;
const NEVER_EXPIRES = -1;
/** ID of the store for packs, in the table of products. */
const GIFT_STORE_ID = 2;
const DAY_AND_WEEK_STORE_ID = 3;
const SPECIALS_STORE_ID = 5;
const FIRST_PURCHASE_STORE_ID = 11;
/** Row of `GlobalConfigData` with the product of the weekly pass. */
const WEEK_PASS_ROW_ID = 8000031;

interface ShopSection {
  lock: string;
  /** Whether these products bring further rewards on later days. Players buy them first. */
  isLasting?: boolean;
  products(record: GamePlayer): readonly (string | undefined)[];
}

const hasBought = (record: GamePlayer, productId: string) =>
  Boolean(findPurchase(record, productId)?.BuyCount);

/**
 * Checks by kind of condition: a stage was reached, another product was bought, or a stage still lies ahead.
 */
const conditionByKind: Record<string, ((record: GamePlayer, value: string) => boolean) | undefined> = {
  1: ({ MaxProgress }, stage) => MaxProgress >= Number(stage),
  2: hasBought,
  3: ({ MaxProgress }, stage) => MaxProgress <= Number(stage),
};

const createOfferList = (store: number) => (record: GamePlayer) =>
  getProducts(store)
    .filter(
      ({ condition, UnlockServerOpen }) =>
        !condition ||
        (isMet(record, `OpenServerDay:${UnlockServerOpen || 0}`) &&
          areMet(
            parseConditions(condition),
            ({ kind, value }) => conditionByKind[kind]?.(record, value) ?? false,
          )),
    )
    .map(({ productId }) => productId);

const isCardRunning = ({ PrivilegeMgr }: GamePlayer, type: number) => {
  const { ExpirtionTime = 0 } = PrivilegeMgr.get(type) ?? {};
  return ExpirtionTime === NEVER_EXPIRES || ExpirtionTime > getNowInSeconds();
};

const getSpecials = (label: number) =>
  getProducts(SPECIALS_STORE_ID)
    .filter(({ labelID }) => labelID === label)
    .map(({ productId }) => productId);
const [bundleId] = getSpecials(1);

const shopSections: readonly ShopSection[] = [
  {
    lock: "Privilege",
    isLasting: true,
    products: (record) =>
      (loadedTables.PrivilegeConfigData ?? [])
        .filter(({ type }) => !isCardRunning(record, type))
        .map(({ productId }) => productId),
  },
  {
    lock: "Battlepass",
    isLasting: true,
    products({ BattlePassMgr }) {
      const theme = tables.BattlePassBaseConfigData.getOne(BattlePassMgr.BattlePassId);
      return [theme?.productID, theme?.SeniorproductID];
    },
  },
  {
    lock: "WeekBattlePass",
    isLasting: true,
    products: () => [String(tables.GlobalConfigData.getOne(WEEK_PASS_ROW_ID)?.Value)],
  },
  {
    lock: "ShopIcon",
    isLasting: true,
    products: ({ chapterMgr }) =>
      (loadedTables.GuideBookConfigData ?? [])
        .filter(({ chapter }) => chapterMgr.get(chapter))
        .map(({ productId }) => productId),
  },
  { lock: "Welfare", isLasting: true, products: () => [bundleId] },
  // Offer these only without the bundle, which already includes them.
  { lock: "Welfare", products: (record) => (hasBought(record, bundleId) ? [] : getSpecials(2)) },
  { lock: "MuiltRecharge", products: createOfferList(FIRST_PURCHASE_STORE_ID) },
  { lock: "ShopIcon", products: createOfferList(GIFT_STORE_ID) },
  { lock: "ShopIcon", products: createOfferList(DAY_AND_WEEK_STORE_ID) },
];

/** Returns the products that the player is offered today: lasting ones first, then the cheapest. */
function getOfferedProducts(record: GamePlayer): Product[] {
  const offers = shopSections
    .filter(({ lock }) => isUnlocked(record, lock))
    .flatMap((section) =>
      section.products(record).map((id) => ({ id: id ?? "", isLasting: section.isLasting })),
    );
  return [...new Map(offers.map((offer) => [offer.id, offer])).values()]
    .flatMap(({ id, isLasting = false }) => {
      const product = products.getOne(id);
      return product ? [{ product, isLasting }] : [];
    })
    .filter(({ product }) => !isSoldOut(record, product))
    .sort((a, b) => Number(b.isLasting) - Number(a.isLasting) || a.product.us_price - b.product.us_price)
    .map(({ product }) => product);
}

/** A player's monthly budget, in dollars. */
export class Budget {
  private month = 0;
  private remainingDollars = 0;

  constructor(
    private readonly me: AutoPlayer,
    private readonly dollars: number,
    private readonly credit: CreditPurchase,
  ) {}

  spend() {
    const { me } = this;
    const month = Math.ceil(me.day / DAYS_PER_MONTH);
    if (month > this.month) this.remainingDollars = this.dollars;
    this.month = month;
    for (;;) {
      const product = getOfferedProducts(me.record).find(({ us_price }) => us_price <= this.remainingDollars);
      const userId = me.player.id;
      if (!product || !this.credit({ userId, product: product.productId, extraProduct: "" })) return;
      this.remainingDollars -= product.us_price;
    }
  }

  /**
   * Claims the rewards that purchases bring later. Passes are claimed elsewhere, since every player has them.
   */
  claimRewards() {
    const { me } = this;
    for (const { type: typeId } of loadedTables.PrivilegeConfigData ?? [])
      me.tryRequest("Get_Privilege_Rewards", { typeId });
    for (const special of getSpecials(2))
      me.tryRequest("TakeDaily", { Id: products.getField(special, "ID") });
    for (const { ID: Id } of loadedTables.AccumulateChargeConfigData ?? [])
      me.tryRequest("TakeAccumulate", { Id });
    me.tryRequest("Get_All_Muilt_Recharge_Rewards");
    for (const { ID: TaskId, activetyID: ActId } of loadedTables.AccumulateRechargeConfigData ?? [])
      me.tryRequest("RechargeActGetReward", { ActId, TaskId });
    for (const { ID: RewardId } of loadedTables.DBProcessConfigData ?? [])
      me.tryRequest("GetGameTokenProcessReward", { RewardId });
  }
}
