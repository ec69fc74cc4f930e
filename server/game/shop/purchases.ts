import type { GamePlayer } from "#scripts/entity/game_player";
import { toTokenCoins } from "#scripts/game_data/rules/shop_rules";
import { ConfigData } from "#scripts/game_data/tables/config_data";
import { parseItems } from "#scripts/game_data/tables/items";
import type { CreditPurchase } from "#server/account_service";
import { give, pay, type Rewards } from "../bag";
import { getNowInSeconds } from "../days";
import type { GameService } from "../game_service";
import type { Handlers } from "../handler";
import { GEM_ID, TOKEN_COIN_ID } from "../items";
import type { Player } from "../player";
import { Code, RequestError, requireText } from "../request_error";
import { loadedTables } from "../tables";
import { getCurrentPassId } from "./battle_pass";
import { getPrice } from "./prices";
import { findPurchase, hasTokenCoins, isSoldOut, type Product, products } from "./products";
import { purchaseEffects } from "./purchase_effects";
import { getVipExperience } from "./vip";

const gemBonuses = new ConfigData(loadedTables.ProductsBSConfigData, "productId");
const tokenBonuses = new ConfigData(loadedTables.ProductsDBConfigData, "productId");

/**
 * Maximum number of order numbers kept per player, to recognize orders that the store sends again, and of
 * deliveries that the client wasn't notified of. Few are enough, because a device can't buy anything else
 * until the last order is confirmed.
 */
const MAX_ORDERS = 50;

/**
 * Maximum number of milliseconds to wait until the client has received the notification of a purchase. By that
 * time, a dead connection has been closed.
 */
const MAX_WAIT_MS = 600_000;

/**
 * Returns the function that delivers the products bought in the store, and notifies the client immediately.
 */
export function createCreditPurchase(service: GameService): CreditPurchase {
  const save = (player: Player) => {
    service.players.rewriteRecord(player);
    if (!service.players.commit()) throw new Error("a purchase could not be saved");
  };
  /** Removes the delivery from `unheard` once the client has received it, unless the connection is lost. */
  const forgetReceivedDelivery = async (player: Player, delivery: Delivery) => {
    if (player.isLoggingIn || !(await service.hasReceivedAll(player.id, MAX_WAIT_MS))) return;
    service.players.markActive(player);
    const { unheard = [] } = player.serverState;
    player.serverState.unheard = unheard.filter((other) => other !== delivery);
  };
  const credit: CreditPurchase = ({ userId, product: productId, order }) => {
    const player = service.players.get(userId);
    if (!player) return false;
    // Save first: this fails if nothing can be saved, before anything is delivered.
    save(player);
    const { serverState } = player;
    if (order && serverState.orders?.includes(order)) return true;
    // Start a new day or season first, because limits and passes depend on it.
    service.bringUpToDate(player);
    const product = findProduct(player, productId);
    if (!product || isSoldOut(player.record, product)) return false;
    give(player.record, [getVipExperience(product)]);
    const Items = deliver(player, product);
    countPayment(player.record, product, Items[GEM_ID]);
    const delivery = { ProductId: product.productId, Items };
    if (!player.isLoggingIn) player.push("ShopRechargeNotify", delivery);
    serverState.unheard = appendLatestEntry(serverState.unheard, delivery);
    if (order) serverState.orders = appendLatestEntry(serverState.orders, order);
    save(player);
    service.deliver();
    void forgetReceivedDelivery(player, delivery);
    return true;
  };
  return (purchase) => {
    try {
      return credit(purchase);
    } catch (error) {
      // Undo the delivery, because the store sends the order again, and it must not count as delivered.
      service.players.rollBackTurn();
      throw error;
    }
  };
}

const appendLatestEntry = <Entry>(entries: readonly Entry[] = [], latest: Entry) =>
  [...entries, latest].slice(-MAX_ORDERS);

interface Delivery {
  ProductId: string;
  Items: Rewards;
}

declare module "../player" {
  interface ServerState {
    /** Order numbers of the latest deliveries. */
    orders?: string[];
    /** Deliveries of which the client hasn't received a notification yet. */
    unheard?: Delivery[];
  }
}

export const handlers: Handlers = {
  /**
   * Notifies the player of products that were delivered while they were away, or over a dead connection. Some
   * stores wait for the approval of a parent or a bank.
   */
  AfterLogin(player) {
    player.isLoggingIn = false;
    for (const news of player.serverState.unheard ?? []) player.push("ShopRechargeNotify", news);
    delete player.serverState.unheard;
  },

  GameTokenBuyProduct(player, { ProductId }) {
    const { record } = player;
    const product = findProduct(player, requireText(ProductId));
    // Refuse token coins, because they can't be bought with token coins.
    if (!product || hasTokenCoins(product)) throw new RequestError(Code.IllegalParameter);
    if (isSoldOut(record, product)) throw new RequestError(Code.SoldOut);
    pay(record, [{ itemId: TOKEN_COIN_ID, count: toTokenCoins(getPrice(product)) }]);
    return { ProductId: product.productId, Items: deliver(player, product) };
  },
};

export const onNewDay = ({ record }: Player) => resetCounts(record, "perday");
export const onNewWeek = ({ record }: Player) => resetCounts(record, "perweek");

function resetCounts(record: GamePlayer, cycle: string) {
  for (const bought of record.ProductMgr.values()) {
    if (products.getField(bought.ProductId, "cycle_typeId") === cycle) bought.BuyCount = 0;
  }
}

/** Returns the product to deliver for this ID. For a battle pass, this is the one of the current season. */
const findProduct = ({ record }: Player, productId: string) =>
  products.getOne(getCurrentPassId(record, productId));

function deliver(player: Player, product: Product): Rewards {
  const { record } = player;
  const items = [...parseItems(product.content), ...getBonusItems(record, product)];
  const bought = record.ProductMgr.getOrCreate(product.ID, { ProductId: product.productId });
  bought.BuyTime = getNowInSeconds();
  bought.BuyCount += 1;
  for (const effect of purchaseEffects) effect(player, product);
  return give(record, items);
}

/** Counts a payment to the store. Once the total reaches a threshold, the player may write in the chat. */
function countPayment(
  { PayStatsManager: paymentStats }: GamePlayer,
  { productId, price }: Product,
  gems = 0,
) {
  const now = getNowInSeconds();
  if (paymentStats.TotalPayCnt === 0)
    Object.assign(paymentStats, { FirstPayProdId: productId, FirstPayTime: now, FirstPayCNY: price });
  Object.assign(paymentStats, { LastPayProdId: productId, LastPayTime: now });
  paymentStats.TotalPayCNY += price;
  paymentStats.TotalPayCnt += 1;
  paymentStats.PayDamionCount += gems;
}

/** Returns the gems that a purchase brings in addition. The first purchase of a product brings the most. */
function getBonusItems(record: GamePlayer, { productId }: Product) {
  const boughtCount = findPurchase(record, productId)?.BuyCount ?? 0;
  const gems = gemBonuses.getField(productId, "count") ?? [];
  const count = gems[Math.min(boughtCount, gems.length - 1)] ?? 0;
  const first = boughtCount === 0 ? tokenBonuses.getField(productId, "content") : undefined;
  return [{ itemId: GEM_ID, count }, ...parseItems(first ?? [])];
}
