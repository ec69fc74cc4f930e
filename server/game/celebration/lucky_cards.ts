import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { LUCKY_CARD_STORE_ID } from "#scripts/game_data/rules/shop_rules";
import { type ItemCount, parseItems } from "#scripts/game_data/tables/items";
import { give } from "../bag";
import { getDayEnd } from "../days";
import type { Handlers } from "../handler";
import type { Player } from "../player";
import { Code, RequestError, requireInteger } from "../request_error";
import { getProducts } from "../shop/products";
import type { PurchaseEffect } from "../shop/purchase_effects";
import { tables } from "../tables";
import { findRunningPart, requireRunningPart, updatePartRun } from "./celebration";

const PART_NAME = "BlessingCard";

declare module "../player" {
  interface ServerState {
    /** When the first day of each card ended, in milliseconds, by card type. */
    luckyCards?: Record<number, number>;
  }
}

const getLuckyCards = ({ record }: Player) => record.ActivityManager.GoodLuckMgr;

/** Returns a card's rewards by day, in the run to which the player's cards belong. */
const getDailyRewards = (player: Player, type: number): ItemCount[][] =>
  tables.GoodLuckConfigData.getArray()
    .filter(({ subActId, cardType }) => subActId === getLuckyCards(player).ActId && cardType === type)
    .map(({ content }) => parseItems(content));

export function settle(player: Player) {
  const luckyCards = getLuckyCards(player);
  updatePartRun(player, PART_NAME, {
    edition: luckyCards.Version,
    collect: () => takeRemainingRewards(player),
    begin(run) {
      luckyCards.Version = run;
      luckyCards.ActId = findRunningPart(player.record, PART_NAME)?.part.ID ?? 0;
    },
  });
  for (const [type, firstEnd] of Object.entries(player.serverState.luckyCards ?? {})) {
    const card = luckyCards.GoodLuckItems.get(type);
    const startedDays = 1 + Math.round((getDayEnd() - firstEnd) / TIME_ONE_DAY_MSEC);
    if (card)
      card.CanReceiveCount =
        Math.min(startedDays, getDailyRewards(player, Number(type)).length) - card.ReceiveCount;
  }
}

/**
 * Clears the cards when the run is over, and returns the rewards of all remaining days, because players who
 * bought a card late have paid for those, too.
 */
function takeRemainingRewards(player: Player) {
  const { GoodLuckItems } = getLuckyCards(player);
  const unclaimedRewards = GoodLuckItems.keys().flatMap((type) =>
    getDailyRewards(player, Number(type)).slice(GoodLuckItems.get(type)?.ReceiveCount),
  );
  GoodLuckItems.clear();
  player.serverState.luckyCards = {};
  return unclaimedRewards.flat();
}

/** Starts a card if the purchased product is one. Its first reward is due on the same day. */
export const startLuckyCard: PurchaseEffect = (player, { productId }) => {
  const type = getProducts(LUCKY_CARD_STORE_ID).find((row) => row.productId === productId)?.cardType;
  if (!type) return;
  getLuckyCards(player).GoodLuckItems.add(type, new GameEntity.GoodLuckItem());
  player.serverState.luckyCards = { ...player.serverState.luckyCards, [type]: getDayEnd() };
};

export const handlers: Handlers = {
  /** Claims the rewards of all days that are due. */
  Get_GoodLuck_Rewards(player, { typeId }) {
    requireRunningPart(player.record, PART_NAME);
    const type = requireInteger(typeId);
    const card = getLuckyCards(player).GoodLuckItems.get(type);
    if (!card) throw new RequestError(Code.IllegalParameter);
    const { ReceiveCount, CanReceiveCount } = card;
    if (CanReceiveCount <= 0) throw new RequestError(Code.AlreadyClaimed);
    card.ReceiveCount += CanReceiveCount;
    card.CanReceiveCount = 0;
    const days = getDailyRewards(player, type).slice(ReceiveCount, card.ReceiveCount);
    return { Rewards: give(player.record, days.flat()) };
  },
};
