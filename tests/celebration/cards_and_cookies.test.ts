import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import { CelebrationActsData } from "#scripts/celebration/celebration_acts_data";
import { CookieFactoryData } from "#scripts/celebration/cookie_factory/cookie_factory_data";
import type { CookieFactoryExchangeView } from "#scripts/celebration/cookie_factory/cookie_factory_exchange_view";
import type { CookieFactoryMainWindow } from "#scripts/celebration/cookie_factory/cookie_factory_main_window";
import type { CookieFactoryStoreView } from "#scripts/celebration/cookie_factory/cookie_factory_store_view";
import type { LuckyCardAllRewardsWindow } from "#scripts/celebration/lucky_card/lucky_card_all_rewards_window";
import { LuckyCardData } from "#scripts/celebration/lucky_card/lucky_card_data";
import type { LuckyCardMainView } from "#scripts/celebration/lucky_card/lucky_card_main_view";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { RewardItem } from "#scripts/global/items/reward_item";
import { give } from "#server/game/bag";
import { GEM_ID } from "#server/game/items";
import { createCreditPurchase } from "#server/game/shop/purchases";
import { expireShop } from "../support/expire_shop";
import { COOKIE_ID, CREAM_ID } from "../support/items";
import { resetGame } from "../support/real_services";
import { findNodeAt, getTextAt, isLit } from "../support/screen_contents";
import { type Celebration, openGameWithCelebration } from "./game_with_celebration";

const CARDS_PART_ID = 2;
const GOLD_CARD_TYPE = 1;
const SILVER_CARD_TYPE = 2;
/** Goods ID of the draws in the cookie factory's shop, which are limited to twenty. */
const DRAWS_GOODS_ID = 131;
/** Goods ID of the frame in the cookie factory's shop, which is limited to one. */
const FRAME_GOODS_ID = 136;
/** Goods ID of the gems in the cookie factory's shop, which are unlimited. */
const GEMS_GOODS_ID = 137;
/** The cookie factory's free daily pack. */
const DAILY_PACK_ID = 6;

let game: Celebration["game"];
let play: Celebration["play"];
let openPage: Celebration["openPage"];

beforeAll(async () => {
  ({ game, play, openPage } = await openGameWithCelebration());
}, 60_000);

/** Each test begins without cards. */
beforeEach(async () => {
  const { record, serverState } = play.player;
  record.ActivityManager.GoodLuckMgr.GoodLuckItems.clear();
  serverState.luckyCards = {};
  play.services.service.deliver();
  await resetGame(game);
});

async function skipDays(days: number) {
  game.clock.advance(days * TIME_ONE_DAY_MSEC);
  await play.change(() => play.services.service.settleOnlinePlayers());
}

async function buy(product: string) {
  createCreditPurchase(play.services.service)({
    userId: 1001,
    product: `H5_P20551_${product}`,
    extraProduct: "",
  });
  await game.play(0.5);
}

/** Returns each reward's item ID and count, and "taken" if it is marked as claimed. */
async function readRewards(holder: Node) {
  await game.play(0.3);
  return holder
    .getComponentsInChildren(RewardItem)
    .map(({ itemId, count, received }) => [itemId, count, ...(received.active ? ["taken"] : [])]);
}

/** Closes a reward window, and returns what it showed. */
async function closeRewards() {
  const window = await game.findWindow<BaseWindow>("reward_show_window" as never);
  const shown = await readRewards(window.node);
  window.close();
  await game.play(0.6);
  return Object.fromEntries(shown);
}

async function openCards() {
  const { page } = await openPage<LuckyCardMainView>(CARDS_PART_ID);
  return page;
}

const readBoard = ({ node }: LuckyCardMainView) => ({
  title: getTextAt(node, "board.title:lab"),
  claims: getTextAt(node, "board.claims.count:lab"),
  received: getTextAt(node, "board.received:lab"),
  buttons: ["buy", "get", "buy_des:lab"].filter((name) => findNodeAt(node, `board.${name}`).active),
});

it("shows both cards with all their rewards", async () => {
  const page = await openCards();
  expect(readBoard(page)).toEqual({
    title: "Gold Card",
    claims: "0",
    received: "0/7",
    buttons: ["buy", "buy_des:lab"],
  });
  expect(getTextAt(page.node, "stage.special.count:lab")).toBe("10000");
  // The best reward comes first. More than four have to be scrolled.
  expect(page.row.active).toBe(false);
  expect(page.scroll.active).toBe(true);
  const preview = await readRewards(page.scroll);
  expect([preview.length, ...preview.slice(0, 3)]).toEqual([
    9,
    [12000114, 1],
    [GEM_ID, 70_000],
    [CREAM_ID, 3200],
  ]);

  game.tap(findNodeAt(page.node, "stage.deck.gold.back"));
  expect(readBoard(page).title).toBe("Silver Card");
  expect(page.deck.silver.active).toBe(true);
  game.tap(findNodeAt(page.node, "stage.next"));
  expect(readBoard(page).title).toBe("Gold Card");
  game.tap(findNodeAt(page.node, "stage.last"));
  game.tap(findNodeAt(page.node, "board.all"));
  const table = await game.findWindow<LuckyCardAllRewardsWindow>("lucky_card_all_rewards_window" as never);
  expect(table.tabs.index).toBe(1);
  expect(table.tabs.toggles.map(({ node }) => node.active)).toEqual([true, true, false, false]);
  game.tap(findNodeAt(table.node, "window.tabs.Toggle1"));
  await game.waitUntil(() => table.list.itemInitCompleted);
  const [first] = table.list.getVisibleCellList();
  expect(getTextAt(first.node, "title:lab")).toBe("Day 1");
  expect(await readRewards(first.node)).toEqual([
    [CREAM_ID, 800],
    [GEM_ID, 10_000],
    [11014001, 10],
  ]);
});

it("grants a bought card's rewards day by day", async () => {
  const page = await openCards();
  await buy("LC_1");
  expect(await closeRewards()).toEqual({ [GEM_ID]: 10_000, [CREAM_ID]: 400 });
  expect(readBoard(page)).toMatchObject({ claims: "1", received: "0/7", buttons: ["get"] });
  expect(isLit(RedDotKey.CeleLuckyCard)).toBe(true);

  const claim = async () => {
    // A second tap must not send another request.
    game.tap(findNodeAt(page.node, "board.get"));
    game.tap(findNodeAt(page.node, "board.get"));
    const rewards = await closeRewards();
    expect(ViewFactory.findView("reward_show_window")).toEqual([]);
    return rewards;
  };
  expect(await claim()).toEqual({ [CREAM_ID]: 800, [GEM_ID]: 10_000, 11014001: 10 });
  expect(readBoard(page).received).toBe("1/7");
  expect(isLit(RedDotKey.CeleLuckyCard)).toBe(false);
  expect((await readRewards(page.row)).every(([, , state]) => state === "taken")).toBe(true);

  await skipDays(3);
  expect(readBoard(page).claims).toBe("3");
  expect(page.claimLabel.text).toBe("Quick Claim");
  expect(await readRewards(page.row)).toEqual([
    [GEM_ID, 10_000],
    [11014002, 60],
    [CREAM_ID, 400],
  ]);
  vi.spyOn(LuckyCardData, "inOpenTime").mockReturnValueOnce(false);
  const tip = vi.spyOn(GF, "showTip");
  game.tap(findNodeAt(page.node, "board.get"));
  expect(tip).toHaveBeenCalledWith("i18n_12109");
  expect(await claim()).toMatchObject({ [GEM_ID]: 30_000, [CREAM_ID]: 1200 });
  expect(readBoard(page).received).toBe("4/7");
});

it("starts with the gold card, and marks the other one while it has unclaimed rewards", async () => {
  await buy("LC_2");
  const page = await openCards();
  const other = findNodeAt(page.node, "stage.deck.gold.back");
  expect(readBoard(page).title).toBe("Gold Card");
  expect(findNodeAt(other, "red").active).toBe(true);
  game.tap(other);
  expect(readBoard(page)).toMatchObject({ title: "Silver Card", claims: "1", buttons: ["get"] });
  game.tap(findNodeAt(page.node, "board.get"));
  await closeRewards();
});

it("arranges more than two cards in a circle", async () => {
  vi.spyOn(LuckyCardData, "getCardTypeList").mockReturnValue([1, 2, 3, 4]);
  const page = await openCards();
  const { deck } = page;
  expect(deck.carousel.active).toBe(true);
  expect(deck.gold.active).toBe(false);
  expect(deck.silver.active).toBe(false);
  const getLitMarkNumber = () => deck.marks.findIndex((mark) => findNodeAt(mark, "light").active) + 1;
  const markNumbers: number[] = [];
  for (const button of ["next", "next", "next", "next", "deck.more.last"]) {
    game.tap(findNodeAt(page.node, `stage.${button}`));
    await game.play(0.3);
    markNumbers.push(getLitMarkNumber());
  }
  expect(markNumbers).toEqual([2, 3, 4, 1, 4]);
});

it("counts unclaimed rewards only while the cards run", () => {
  const cards = vi.spyOn(LuckyCardData, "getCanReceiveCount").mockReturnValue(1);
  expect(LuckyCardData.isRed()).toBe(true);
  const now = ServerTime.getServerTime();
  const part = LuckyCardData.getEntranceData()[1];
  const clock = vi.spyOn(ServerTime, "getServerTime");
  clock.mockReturnValue(ServerTime.getTimeStampByDate(part.BeginTime));
  Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
  expect(LuckyCardData.isRed()).toBe(true);
  expect(LuckyCardData.initCardTypeList()).toEqual([1, 2, 3, 4]);
  clock.mockReturnValue(CelebrationActsData.getEndTime(part.BeginTime, part.RunTime));
  expect(LuckyCardData.isRed()).toBe(false);
  clock.mockReturnValue(now);
  expect(LuckyCardData.inOpenTime()).toBe(true);
  expect(LuckyCardData.initCardTypeList()).toEqual([GOLD_CARD_TYPE, SILVER_CARD_TYPE]);
  cards.mockReturnValue(0);
  expect(LuckyCardData.isRed()).toBe(false);
});

const openFactory = async () => {
  CookieFactoryData.showWindow();
  const window = await game.findWindow<CookieFactoryMainWindow>("cookie_factory_main_window" as never);
  const page = await game.waitUntil(() =>
    window.node.getComponentsInChildren<CookieFactoryExchangeView>("cookie_factory_exchange_view").at(0),
  );
  await game.waitUntil(() => page.list.itemInitCompleted && page.list.getVisibleCellList().length > 0);
  return { window, page };
};

it("exchanges cookies, and lists sold-out items last", async () => {
  await play.change(() => give(play.player.record, [{ itemId: COOKIE_ID, count: 7000 }]));
  const { page } = await openFactory();
  const getGoodsIds = () =>
    (page.list.cellDatalist as { gameShopRecord: { GoodsId: number } }[]).map(
      ({ gameShopRecord }) => gameShopRecord.GoodsId,
    );
  expect(getGoodsIds()[0]).toBe(DRAWS_GOODS_ID);
  expect(getGoodsIds().at(-1)).toBe(GEMS_GOODS_ID);

  const exchange = async (goodsId: number, ...steps: string[]) => {
    const window = await game.openWindow<BaseWindow>("cookie_factory_exchange_tips_window" as never, {
      goodsId,
    });
    for (const step of steps) game.tap(findNodeAt(window.node, `window.${step}`));
    game.tap(findNodeAt(window.node, "window.sure:but"));
    const rewards = await closeRewards();
    await game.waitUntil(() => page.list.itemInitCompleted);
    return rewards;
  };
  expect(await exchange(GEMS_GOODS_ID, "step4", "step2", "step2")).toEqual({ [GEM_ID]: 900 });
  expect(getGoodsIds().at(-1)).toBe(GEMS_GOODS_ID);
  await play.change(() => give(play.player.record, [{ itemId: COOKIE_ID, count: 14_000 }]));
  expect(Object.keys(await exchange(FRAME_GOODS_ID))).toEqual(["11141003"]);
  expect(getGoodsIds().at(-1)).toBe(FRAME_GOODS_ID);

  // A run ends, and the price rises. The exchange is refused, and the new stock is shown.
  const getLimitText = () => getTextAt(page.list.getVisibleCellList()[0].node, "limit:lab");
  await exchange(DRAWS_GOODS_ID);
  expect(getLimitText()).toBe("Limit 19/20");
  expireShop(play.player, CookieFactoryData.exchangeStoreId);
  void CookieFactoryData.exchange(DRAWS_GOODS_ID, 1);
  await game.play(0.5);
  expect(getLimitText()).toBe("Limit 20/20");

  // Simulates an exchange whose response was lost with the connection.
  play.services.disconnect();
  const shopItems = play.player.record.ShopMgr.get(CookieFactoryData.exchangeStoreId)?.CircleStats;
  Object.assign(shopItems?.get(DRAWS_GOODS_ID) ?? {}, { CircleBuyCount: 3 });
  await game.play(1.5);
  play.services.reconnect();
  await game.waitUntil(() => getLimitText() === "Limit 17/20");

  game.tap(findNodeAt(page.node, "TOP.limit:but"));
  const limits = await game.findWindow<BaseWindow>("cookie_factory_limit_window" as never);
  expect(["idle", "mine"].map((source) => getTextAt(limits.node, `window.${source}.count:lab`))).toEqual([
    "0/200",
    "0/300",
  ]);
});

it("leads players without enough cookies to the shop, where some are free", async () => {
  const { window, page } = await openFactory();
  expect(isLit(RedDotKey.CookieFactoryStore)).toBe(true);
  await play.change(() => {
    const cookies = play.player.record.BagManager.get(COOKIE_ID);
    if (cookies) cookies.Count = 0;
  });
  game.tap(findNodeAt(page.list.getVisibleCellList()[0].node, "exchange:but"));
  const shop = await game.waitUntil(() =>
    window.node.getComponentsInChildren<CookieFactoryStoreView>("cookie_factory_store_view").at(0),
  );
  const getFreeStates = () => (shop.list.cellDatalist as { free: boolean }[]).map(({ free }) => free);
  await game.waitUntil(() => shop.list.itemInitCompleted && shop.list.getVisibleCellList().length > 0);
  expect(getFreeStates()).toEqual([true, false, false, false, false, false]);
  await play.change(() => {
    const claimedPack = Object.assign(new GameEntity.ExchangeItem(), { ID: DAILY_PACK_ID, ExchangeCount: 1 });
    play.player.record.ExchangeMgr.add(DAILY_PACK_ID, claimedPack);
  });
  expect(getFreeStates().at(-1)).toBe(true);
  expect(isLit(RedDotKey.CookieFactoryStore)).toBe(false);
  // A sold-out pack is listed after the free one.
  for (let i = 0; i < 2; i++) {
    await buy("CK_68");
    await closeRewards();
  }
  expect(getFreeStates()).toEqual([false, false, false, false, true, false]);
});

it("ends a run in an open window, and starts the next one", async () => {
  const { page } = await openFactory();
  const time = findNodeAt(page.node, "TOP.time");
  expect(time.active).toBe(true);
  expect(getTextAt(time, "txt:lab")).toEqual(expect.stringMatching(/^\d+:\d\d:\d\d$/));
  const end = CookieFactoryData.getEndTime();
  const now = vi.spyOn(ServerTime, "getServerTime").mockReturnValue(end);
  await game.play(1.1);
  expect(time.active).toBe(false);
  now.mockReturnValue(end + 2);
  await game.play(2.2);
  expect(time.active).toBe(true);
  expect(getTextAt(time, "txt:lab")).toBe("335:59:58");
});
