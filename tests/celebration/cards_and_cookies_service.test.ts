import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC, TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { countItem, give } from "#server/game/bag";
import { giveDugCookies, reserveIdleCookies } from "#server/game/celebration/cookie_factory";
import { GEM_ID, TOKEN_COIN_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { setMainProgress } from "../gear/game_with_gear";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { COOKIE_ID, CREAM_ID } from "../support/items";

const GOLD_CARD_TYPE = 1;
const SILVER_CARD_TYPE = 2;
const GOLD_CARD_PRODUCT = "H5_P20551_LC_1";
const SILVER_CARD_PRODUCT = "H5_P20551_LC_2";
const COOKIES_PRODUCT = "H5_P20551_CK_68";
const UNCLAIMED_MAIL_ID = 6;
/** ID of the cookie factory's shop. */
const SHOP_ID = 3;
/** Goods ID of the frame in the cookie factory's shop, which is limited to one. */
const FRAME_GOODS_ID = 136;
/** Goods ID of the fragments in the cookie factory's shop, which are limited to five. */
const FRAGMENTS_GOODS_ID = 135;

let clock: ReturnType<typeof installFakeClock>;
let player: Player;
beforeEach(() => {
  clock = installFakeClock(Date.parse("2026-12-29T12:00:00"));
  player = createNewPlayer();
});
afterEach(() => clock.restore());

/** Unlocks both events by progress on the main line, and gives the player token coins and the items. */
function unlockAndGive(...items: [itemId: number, count: number][]) {
  setMainProgress(player.record, 220103011, 51010045);
  sendRequest(player, "VipFlag");
  give(
    player.record,
    [[TOKEN_COIN_ID, 100_000] as const, ...items].map(([itemId, count]) => ({ itemId, count })),
  );
}

const buy = (ProductId: string) => sendRequest(player, "GameTokenBuyProduct", { ProductId });
const claim = (typeId: unknown) => sendRequest(player, "Get_GoodLuck_Rewards", { typeId });
const getCardDays = (type: number) => {
  const card = player.record.ActivityManager.GoodLuckMgr.GoodLuckItems.get(type);
  return card && [card.CanReceiveCount, card.ReceiveCount];
};
/** Returns the amounts of cream and gems in each mail with a lucky card's unclaimed rewards. */
const getCardMails = () =>
  player.record.MailMgr.Mails.values()
    .filter(({ ConfId }) => ConfId === UNCLAIMED_MAIL_ID)
    .map(({ MailRewards }) => [CREAM_ID, GEM_ID].map((id) => MailRewards.get(id)?.Count))
    .filter(([cream]) => cream);

it("grants a card's rewards on each of seven days", () => {
  expect(claim(GOLD_CARD_TYPE).Code).toBe(Code.JustEnded);
  unlockAndGive();
  expect(claim(GOLD_CARD_TYPE).Code).toBe(Code.IllegalParameter);
  expect(claim("x").Code).toBe(Code.IllegalParameter);
  expect(getCardDays(GOLD_CARD_TYPE)).toBeUndefined();

  expect(buy(GOLD_CARD_PRODUCT).Code).toBe(Code.Ok);
  expect(buy(GOLD_CARD_PRODUCT).Code).toBe(Code.SoldOut);
  expect(getCardDays(GOLD_CARD_TYPE)).toEqual([1, 0]);
  expect(claim(GOLD_CARD_TYPE).Rewards).toEqual({ [CREAM_ID]: 800, [GEM_ID]: 10_000, 11014001: 10 });
  expect(claim(GOLD_CARD_TYPE).Code).toBe(Code.AlreadyClaimed);
  expect(getCardDays(GOLD_CARD_TYPE)).toEqual([0, 1]);
  expect(getCardDays(SILVER_CARD_TYPE)).toBeUndefined();

  // Days without a login aren't lost.
  clock.advance(3 * TIME_ONE_DAY_MSEC);
  sendRequest(player, "VipFlag");
  expect(getCardDays(GOLD_CARD_TYPE)).toEqual([3, 1]);
  expect(claim(GOLD_CARD_TYPE).Rewards).toMatchObject({ [CREAM_ID]: 1200, [GEM_ID]: 30_000, 11014002: 60 });
  clock.advance(9 * TIME_ONE_DAY_MSEC);
  sendRequest(player, "VipFlag");
  expect(getCardDays(GOLD_CARD_TYPE)).toEqual([3, 4]);
  claim(GOLD_CARD_TYPE);
  clock.advance(TIME_ONE_DAY_MSEC);
  expect(claim(GOLD_CARD_TYPE).Code).toBe(Code.AlreadyClaimed);
  expect(getCardDays(GOLD_CARD_TYPE)).toEqual([0, 7]);
  expect(getCardMails()).toEqual([]);
});

it("mails a late buyer the rewards of the remaining days, and sells the cards again in the next run", () => {
  unlockAndGive();
  // Go to the last full day of the run.
  clock.advance(26 * TIME_ONE_DAY_MSEC);
  buy(SILVER_CARD_PRODUCT);
  claim(SILVER_CARD_TYPE);
  clock.advance(2 * TIME_ONE_DAY_MSEC);
  sendRequest(player, "VipFlag");
  expect(getCardMails()).toEqual([[1200, 30_000]]);
  expect(getCardDays(SILVER_CARD_TYPE)).toBeUndefined();
  expect(buy(SILVER_CARD_PRODUCT).Code).toBe(Code.Ok);
  expect(getCardDays(SILVER_CARD_TYPE)).toEqual([1, 0]);
});

it("offers two more types of cards from the fourth celebration onwards", () => {
  unlockAndGive();
  clock.shiftWallClock(8 * 7 * TIME_ONE_DAY_MSEC);
  expect(buy("H5_P20551_LC_3").Code).toBe(Code.Ok);
  expect(buy("H5_P20551_LC_4").Code).toBe(Code.Ok);
  expect(getCardDays(3)).toEqual([1, 0]);
  expect(getCardDays(4)).toEqual([1, 0]);
});

it("gives players cookies while the cookie factory is open, and restocks its shop in every run", () => {
  const exchange = (ExcahngeCount: number, GoodsId = FRAME_GOODS_ID) =>
    sendRequest(player, "ShopExchange", { ShopId: SHOP_ID, GoodsId, ExcahngeCount });
  const blocks = Array.from({ length: 400 }, (_, block) => block);
  const reserveCookies = (seconds: number) => reserveIdleCookies(player.record, seconds).count;
  expect(exchange(1).Code).toBe(Code.EventOver);
  expect(giveDugCookies(player.record, blocks)).toEqual({});
  expect(reserveCookies(TIME_ONE_DAY_SEC)).toBe(0);

  // Each source has a daily limit.
  unlockAndGive();
  const found = Object.values(giveDugCookies(player.record, blocks)).map(([[, count]]) => count);
  expect(found.reduce((sum, count) => sum + count)).toBe(300);
  expect(countItem(player.record, COOKIE_ID)).toBe(300);
  expect(reserveCookies(3600)).toBe(20);
  expect(reserveCookies(36_000)).toBe(180);
  expect(reserveCookies(3600)).toBe(0);
  clock.advance(TIME_ONE_DAY_MSEC);
  sendRequest(player, "VipFlag");
  expect(reserveCookies(3600)).toBe(20);

  give(player.record, [{ itemId: COOKIE_ID, count: 12_000 }]);
  expect(exchange(2).Code).toBe(Code.SoldOut);
  expect(exchange(1).Code).toBe(Code.Ok);
  expect(exchange(1).Code).toBe(Code.SoldOut);
  give(player.record, [{ itemId: COOKIE_ID, count: 60_000 }]);
  expect(exchange(5, FRAGMENTS_GOODS_ID).Code).toBe(Code.Ok);
  expect(exchange(1, FRAGMENTS_GOODS_ID).Code).toBe(Code.SoldOut);
  expect([1, 2, 3].map(() => buy(COOKIES_PRODUCT).Code)).toEqual([Code.Ok, Code.Ok, Code.SoldOut]);
  // The discount of the last run doesn't apply to a higher price in the next one.
  const shopItem = player.record.ShopMgr.get(SHOP_ID)?.CircleStats.get(FRAGMENTS_GOODS_ID);
  Object.assign(shopItem ?? {}, { RandomDiscount: 0.1 });
  clock.advance(14 * TIME_ONE_DAY_MSEC);
  expect(exchange(1, FRAGMENTS_GOODS_ID).Code).toBe(Code.Wait);
  // The frame is still sold out, because the player keeps it forever.
  expect(exchange(1).Code).toBe(Code.SoldOut);
  expect(exchange(1, FRAGMENTS_GOODS_ID).Code).toBe(Code.Ok);
  expect(buy(COOKIES_PRODUCT).Code).toBe(Code.Ok);
});
