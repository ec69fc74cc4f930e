import { afterEach, beforeEach, expect, it } from "vitest";
import { installFakeClock } from "#engine/clock";
import { TIME_ONE_DAY_MSEC, TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { countOf, give } from "#server/game/bag";
import { dugCookies, idleCookies } from "#server/game/celebration/cookie_factory";
import { GEM, TOKEN_COIN } from "#server/game/items";
import type { Player } from "#server/game/player";
import { Code } from "#server/game/request_error";
import { setMainProgress } from "../gear/open_gear";
import { createNewPlayer, sendRequest } from "../server/game/new_player";
import { COOKIE, CREAM } from "../support/items";

const GOLD = 1;
const SILVER = 2;
const GOLD_CARD = "H5_P20551_LC_1";
const SILVER_CARD = "H5_P20551_LC_2";
const COOKIES = "H5_P20551_CK_68";
const UNCLAIMED_MAIL = 6;
/** ID of the factory's shop. */
const SHOP = 3;
/** Goods ID of the frame in the factory's shop, which is limited to one. */
const FRAME = 136;
/** Goods ID of the fragments in the factory's shop, which are limited to a few. */
const FRAGMENTS = 135;

let clock: ReturnType<typeof installFakeClock>;
let player: Player;
beforeEach(() => {
  clock = installFakeClock(Date.parse("2026-12-29T12:00:00"));
  player = createNewPlayer();
});
afterEach(() => clock.restore());

/** Unlocks both events by progress on the main line, and gives the player the items. */
function unlockWithItems(...items: [itemId: number, count: number][]) {
  setMainProgress(player.record, 220103011, 51010045);
  sendRequest(player, "VipFlag");
  give(
    player.record,
    [[TOKEN_COIN, 100_000] as const, ...items].map(([itemId, count]) => ({ itemId, count })),
  );
}

const buy = (ProductId: string) => sendRequest(player, "GameTokenBuyProduct", { ProductId });
const claim = (typeId: unknown) => sendRequest(player, "Get_GoodLuck_Rewards", { typeId });
const cardOf = (type: number) => {
  const card = player.record.ActivityManager.GoodLuckMgr.GoodLuckItems.get(type);
  return card && [card.CanReceiveCount, card.ReceiveCount];
};
/** Returns the rewards of card days that arrived by mail. */
const cardMails = () =>
  player.record.MailMgr.Mails.values()
    .filter(({ ConfId }) => ConfId === UNCLAIMED_MAIL)
    .map(({ MailRewards }) => [CREAM, GEM].map((id) => MailRewards.get(id)?.Count))
    .filter(([cream]) => cream);

it("grants a card's rewards on each of seven days", () => {
  expect(claim(GOLD).Code).toBe(Code.JustEnded);
  unlockWithItems();
  expect(claim(GOLD).Code).toBe(Code.IllegalParameter);
  expect(claim("x").Code).toBe(Code.IllegalParameter);
  expect(cardOf(GOLD)).toBeUndefined();

  expect([buy(GOLD_CARD).Code, buy(GOLD_CARD).Code, cardOf(GOLD)]).toEqual([Code.Ok, Code.SoldOut, [1, 0]]);
  expect(claim(GOLD).Rewards).toEqual({ [CREAM]: 800, [GEM]: 10_000, 11014001: 10 });
  expect([claim(GOLD).Code, cardOf(GOLD), cardOf(SILVER)]).toEqual([Code.AlreadyClaimed, [0, 1], undefined]);

  // Days without a login aren't lost.
  clock.advance(3 * TIME_ONE_DAY_MSEC);
  sendRequest(player, "VipFlag");
  expect(cardOf(GOLD)).toEqual([3, 1]);
  expect(claim(GOLD).Rewards).toMatchObject({ [CREAM]: 1200, [GEM]: 30_000, 11014002: 60 });
  clock.advance(9 * TIME_ONE_DAY_MSEC);
  sendRequest(player, "VipFlag");
  expect(cardOf(GOLD)).toEqual([3, 4]);
  claim(GOLD);
  clock.advance(TIME_ONE_DAY_MSEC);
  expect([claim(GOLD).Code, cardOf(GOLD), cardMails()]).toEqual([Code.AlreadyClaimed, [0, 7], []]);
});

it("mails the remaining days to a late buyer, and sells the cards again", () => {
  unlockWithItems();
  // The last full day of the run.
  clock.advance(26 * TIME_ONE_DAY_MSEC);
  buy(SILVER_CARD);
  claim(SILVER);
  clock.advance(2 * TIME_ONE_DAY_MSEC);
  sendRequest(player, "VipFlag");
  expect([cardMails(), cardOf(SILVER)]).toEqual([[[1200, 30_000]], undefined]);
  expect([buy(SILVER_CARD).Code, cardOf(SILVER)]).toEqual([Code.Ok, [1, 0]]);
});

it("offers two more types of cards from the fourth celebration onwards", () => {
  unlockWithItems();
  clock.shiftWallClock(8 * 7 * TIME_ONE_DAY_MSEC);
  expect([buy("H5_P20551_LC_3").Code, buy("H5_P20551_LC_4").Code]).toEqual([Code.Ok, Code.Ok]);
  expect([cardOf(3), cardOf(4)]).toEqual([
    [1, 0],
    [1, 0],
  ]);
});

it("gives players cookies while the factory is open, and restocks its shop in every run", () => {
  const exchange = (ExcahngeCount: number, GoodsId = FRAME) =>
    sendRequest(player, "ShopExchange", { ShopId: SHOP, GoodsId, ExcahngeCount });
  const blocks = Array.from({ length: 400 }, (_, block) => block);
  const cookiesAfter = (seconds: number) => idleCookies(player.record, seconds).count;
  expect(exchange(1).Code).toBe(Code.EventOver);
  expect(dugCookies(player.record, blocks)).toEqual({});
  expect(cookiesAfter(TIME_ONE_DAY_SEC)).toBe(0);

  // Each source has a daily limit.
  unlockWithItems();
  const found = Object.values(dugCookies(player.record, blocks)).map(([[, count]]) => count);
  expect([found.reduce((sum, count) => sum + count), countOf(player.record, COOKIE)]).toEqual([300, 300]);
  expect([cookiesAfter(3600), cookiesAfter(36_000), cookiesAfter(3600)]).toEqual([20, 180, 0]);
  clock.advance(TIME_ONE_DAY_MSEC);
  sendRequest(player, "VipFlag");
  expect(cookiesAfter(3600)).toBe(20);

  give(player.record, [{ itemId: COOKIE, count: 12_000 }]);
  expect(exchange(2).Code).toBe(Code.SoldOut);
  expect(exchange(1).Code).toBe(Code.Ok);
  expect(exchange(1).Code).toBe(Code.SoldOut);
  give(player.record, [{ itemId: COOKIE, count: 60_000 }]);
  expect([exchange(5, FRAGMENTS).Code, exchange(1, FRAGMENTS).Code]).toEqual([Code.Ok, Code.SoldOut]);
  expect([1, 2, 3].map(() => buy(COOKIES).Code)).toEqual([Code.Ok, Code.Ok, Code.SoldOut]);
  // The discount of the last run doesn't apply to a higher price in the next one.
  const shopItem = player.record.ShopMgr.get(SHOP)?.CircleStats.get(FRAGMENTS);
  Object.assign(shopItem ?? {}, { RandomDiscount: 0.1 });
  clock.advance(14 * TIME_ONE_DAY_MSEC);
  expect(exchange(1, FRAGMENTS).Code).toBe(Code.Wait);
  // The frame is still sold out, because the player keeps it forever.
  expect(exchange(1).Code).toBe(Code.SoldOut);
  expect(exchange(1, FRAGMENTS).Code).toBe(Code.Ok);
  expect(buy(COOKIES).Code).toBe(Code.Ok);
});
