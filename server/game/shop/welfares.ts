import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import { BUNDLE_DAYS, WELFARE_STORE_ID } from "#scripts/game_data/rules/shop_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { give } from "../bag";
import { getDayStart, getNowInSeconds } from "../days";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { Code, RequestError, requireInteger } from "../request_error";
import { tables } from "../tables";
import { startCard } from "./privilege_cards";
import { findPurchase, getProducts, hasTokenCoins, type Product, products } from "./products";

const steps = Object.values(tables.AccumulateChargeConfigData.getAll());

/** `labelID` of each bundle in the store, and of the daily specials that come with it. */
const BUNDLES = [
  { bundle: 1, specials: 2 },
  { bundle: 3, specials: 4 },
];
/** Minimum payment in dollars for a day to count as a day with a payment. */
const MIN_DAILY_PAYMENT = 0.99;
/** Number of the last round, which repeats. */
const LAST_ROUND = 1;

const getLabelProducts = (index: number): Product[] =>
  getProducts(WELFARE_STORE_ID)
    .filter(({ labelID }) => labelID === index)
    .flatMap(({ productId }) => products.getOne(productId) ?? []);

/** Returns the daily specials that come with the player's bundles. */
const getSpecials = (record: GamePlayer) =>
  BUNDLES.filter(({ bundle }) =>
    getLabelProducts(bundle).some(({ productId }) => findPurchase(record, productId)?.BuyCount),
  ).flatMap(({ specials }) => getLabelProducts(specials));

/**
 * Starts a card if the purchased product is one, and counts the payment for the current day. Packs of token
 * coins don't count, but the products bought with the coins do.
 */
export function creditWelfares({ record }: Player, product: Product) {
  startCard(record, product.productId);
  if (!hasTokenCoins(product)) countPayment(record, product);
}

function countPayment({ accumulateMgr }: GamePlayer, { us_price }: Product) {
  const before = accumulateMgr.todayPay;
  accumulateMgr.todayPay = Number((before + us_price).toFixed(2));
  accumulateMgr.todayPayRefresh = getNowInSeconds();
  if (before >= MIN_DAILY_PAYMENT || accumulateMgr.todayPay < MIN_DAILY_PAYMENT) return;
  accumulateMgr.payDays += 1;
  accumulateMgr.lastAccumulate = getNowInSeconds();
}

export function onNewDay({ record }: Player) {
  record.accumulateMgr.todayPay = 0;
  startRound(record);
  for (const { productId } of BUNDLES.flatMap(({ bundle }) => getLabelProducts(bundle))) {
    const bought = findPurchase(record, productId);
    // Count the day of the purchase as the first of the seven.
    if (bought?.BuyCount && bought.BuyTime < getDayStart() - (BUNDLE_DAYS - 1) * TIME_ONE_DAY_SEC)
      bought.BuyCount = 0;
  }
}

/**
 * Starts the next round on the day after the player has claimed all steps. Days with a payment that exceed
 * the number of steps count in the next round.
 */
function startRound({ accumulateMgr }: GamePlayer) {
  const { Stats, round } = accumulateMgr;
  const roundSteps = steps.filter((row) => row.round === round);
  if (!roundSteps.every(({ ID }) => Stats.get(ID))) return;
  Stats.clear();
  accumulateMgr.round = Math.min(round + 1, LAST_ROUND);
  accumulateMgr.payDays -= roundSteps.length;
  accumulateMgr.lastCircleEnd = getNowInSeconds();
}

export const handlers: Handlers = {
  /** Claims a daily special, for which the player needs its bundle. */
  TakeDaily({ record }, { Id }) {
    const id = requireInteger(Id);
    const special = getSpecials(record).find(({ ID }) => ID === id);
    if (!special) throw new RequestError(Code.NotServed);
    const { Stats } = record.welfareManager;
    if ((Stats.get(id)?.LastTake ?? 0) >= getDayStart()) throw new RequestError(Code.AlreadyClaimed);
    Stats.add(id, createClaimRecord(id));
    return { Awards: give(record, parseItems(special.content)) };
  },

  /** Claims the gift for a number of days with a payment. */
  TakeAccumulate({ record }, { Id }) {
    const id = requireInteger(Id);
    const { Stats, round, payDays } = record.accumulateMgr;
    const reachedSteps = steps.filter((row) => row.round === round).slice(0, payDays);
    const step = reachedSteps.find(({ ID }) => ID === id);
    if (!step) throw new RequestError(Code.IllegalParameter);
    if (Stats.get(id)) throw new RequestError(Code.AlreadyClaimed);
    Stats.add(id, createClaimRecord(id));
    return { Awards: give(record, parseItems(step.content)) };
  },
};

function createClaimRecord(id: number) {
  const welfareRecord = new GameEntity.WelfareRecord();
  welfareRecord.GoodsId = id;
  welfareRecord.LastTake = getNowInSeconds();
  return welfareRecord;
}
