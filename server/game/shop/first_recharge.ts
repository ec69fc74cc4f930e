import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GamePlayer } from "#scripts/entity/game_player";
import { FIRST_RECHARGE_STORE_IDS } from "#scripts/game_data/rules/shop_rules";
import { parseItems } from "#scripts/game_data/tables/items";
import { give, sumRewards } from "../bag";
import { getNowInSeconds } from "../days";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { Code, RequestError, requireInteger, requireText } from "../request_error";
import { tables } from "../tables";
import { findPurchase, getProducts, products } from "./products";

type Tier = InstanceType<typeof GameEntity.MultiRechargeItem>;

const rewards = Object.values(tables.MultiRechargeConfigData.getAll());

const REWARD_DAYS = [1, 2, 3];

const getRowId = (productId: string) => products.getOne(productId)?.ID ?? 0;
const getTiers = (record: GamePlayer) => record.ActivityManager.MultiRechargeMgr.MultiRechargeItems;

/** Offers the tiers one after another. The days of a tier count from its purchase. */
export function settle({ record }: Player) {
  const tiers = getTiers(record);
  for (const { productId, condition } of getOfferedProducts(record.ServerId)) {
    if (!isOffered(record, condition)) return;
    const id = getRowId(productId);
    if (!tiers.get(id)) tiers.add(id, createTier());
    const tier = tiers.get(id);
    if (tier && !tier.UnLockTime) tier.UnLockTime = findPurchase(record, productId)?.BuyTime ?? 0;
  }
}

export const handlers: Handlers = {
  /**
   * Counts how often the client has opened the window of the pack for the first recharge, or shown a hint to
   * it.
   */
  FirstRechargePatFace({ record }) {
    record.FirstRechargeManager.PatFaceFirstPop = 1;
    record.FirstRechargeManager.IconTipShowCnt += 1;
  },

  Get_Muilt_Recharge_Rewards({ record }, { ProId, Day }) {
    const productId = requireText(ProId);
    const day = requireInteger(Day);
    const tier = getTiers(record).get(getRowId(productId));
    if (!tier || !REWARD_DAYS.includes(day)) throw new RequestError(Code.IllegalParameter);
    if (!isDue(tier, day)) throw new RequestError(Code.Wait);
    if (isClaimed(tier, day)) throw new RequestError(Code.AlreadyClaimed);
    return { Rewards: claimDay(record, productId, tier, day) };
  },

  Get_All_Muilt_Recharge_Rewards({ record }) {
    const claimedItems = getOfferedProducts(record.ServerId).flatMap(({ productId }) => {
      const tier = getTiers(record).get(getRowId(productId));
      const days = tier ? REWARD_DAYS.filter((day) => isDue(tier, day) && !isClaimed(tier, day)) : [];
      return days.map((day) => claimDay(record, productId, tier as Tier, day));
    });
    if (claimedItems.length === 0) throw new RequestError(Code.AlreadyClaimed);
    return { Rewards: sumRewards(claimedItems) };
  },
};

function getOfferedProducts(server: number) {
  const rows = FIRST_RECHARGE_STORE_IDS.flatMap(getProducts);
  const serverRows = rows.filter(
    ({ serverGroup: [first = 0, last = server] }) => server >= first && server <= last,
  );
  return serverRows.sort((a, b) => a.priority - b.priority);
}

/**
 * Whether a tier is offered. "1:220103105|2:H5_P20551_SC01_6" means as soon as the player has reached a stage
 * or bought another product.
 */
function isOffered(record: GamePlayer, condition: string) {
  return condition.split("|").some((term) => {
    const [kind, value] = term.split(":");
    return kind === "1" ? record.MaxProgress >= Number(value) : findPurchase(record, value) !== undefined;
  });
}

function createTier() {
  const tier = new GameEntity.MultiRechargeItem();
  for (const day of REWARD_DAYS) tier.ReceiveDays.add(day - 1, 0);
  return tier;
}

const isDue = ({ UnLockTime }: Tier, day: number) =>
  UnLockTime > 0 && getNowInSeconds() - UnLockTime >= TIME_ONE_DAY_SEC * (day - 1);
const isClaimed = ({ ReceiveDays }: Tier, day: number) => Boolean(ReceiveDays.get(day - 1));

function claimDay(record: GamePlayer, productId: string, tier: Tier, day: number) {
  tier.ReceiveDays.add(day - 1, 1);
  tier.ReceiveTime.add(day - 1, getNowInSeconds());
  const row = rewards.find(({ ProductId, Days }) => ProductId === productId && Days === day);
  return give(record, parseItems(row?.Rewards ?? ""));
}
