import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC, TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GameDataPrivilegeCards as Cards } from "#scripts/commons/shop/gamedata_privilege_cards";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { closeAllWindows, openWindow } from "#scripts/global/windows/open_window";
import type { GuildShopWindow } from "#scripts/guild/guild_shop_window";
import type { HallScene } from "#scripts/hall/hall_scene";
import { GameDataWelfares } from "#scripts/offers/welfare/gamedata_welfares";
import type { PrivilegeCardPage } from "#scripts/offers/welfare/privilege_card";
import type { PrivilegeCardsView } from "#scripts/offers/welfare/privilege_cards_view";
import type { WelfaresMainWindow } from "#scripts/offers/welfare/welfares_main_window";
import { serveConfig } from "#server/config";
import { createCreditPurchase } from "#server/game/shop/purchases";
import { WebServer } from "#server/http";
import { type OpenGame, openGame } from "../support/open_game";
import { type Play, playUnlockedGame, type RealServices, resetGame } from "../support/real_services";
import { findNodeAt, getTextAt } from "../support/screen_contents";

const LIFE_CARD_ID = 1;
const MONTH_CARD_ID = 2;
const WEEK_CARD_ID = 3;

let game: OpenGame;
let services: RealServices;
let hall: HallScene;
let player: Play["player"];
let entrance: Node;

beforeAll(async () => {
  game = await openGame();
  ({ services, hall, player } = await playUnlockedGame(game));
  entrance = hall.mainView?.node.find("left.welfare_shop") as Node;
}, 60_000);

beforeEach(() => resetGame(game));

async function buy(name: string) {
  createCreditPurchase(services.service)({ userId: 1001, product: `H5_P20551_${name}`, extraProduct: "" });
  await game.play(0.5);
}

async function open(jumpData?: unknown) {
  openWindow("welfares_main_window", { jumpData });
  const window = await game.findWindow<WelfaresMainWindow>("welfares_main_window");
  await game.play(0.5);
  return window;
}

async function closeRewards() {
  (await game.findWindow<BaseWindow>("reward_show_window")).close();
  await game.play(0.5);
}

const isGray = (node: Node) => node.getComponent<Sprite>("Sprite")?.gray === true;
const getVisibleTabs = (window: WelfaresMainWindow) =>
  window.tabs.node.children.flatMap((tab, index) => (tab.active ? index : []));
const findCardsView = (window: WelfaresMainWindow) =>
  window.node.getComponentInChildren<PrivilegeCardsView>("privilege_cards_view") as PrivilegeCardsView;

/** Waits for the open page of the privilege tab, because pages load asynchronously. */
const findOpenCard = (window: WelfaresMainWindow) =>
  game.waitUntil(() => {
    const pages = findCardsView(window)?.node.find("pages")?.children ?? [];
    return pages.find(({ active }) => active)?.getComponent<PrivilegeCardPage>("privilege_card");
  });

it("opens from the hall, on the first enabled page", async () => {
  expect(entrance.active).toBe(true);
  game.tap(findNodeAt(entrance, "inner:but"));
  const window = await game.findWindow<WelfaresMainWindow>("welfares_main_window");
  await game.play(0.5);
  expect(getVisibleTabs(window)).toEqual([0, 1, 2, 3]);
  expect(window.tabs.getTabIdx()).toBe(0);
  expect(window.buyAllButton.active).toBe(false);
  expect(window.exchangeButton.active).toBe(false);
  expect(window.passButton.active).toBe(false);
  window.close();
  await game.play(0.5);

  const { getInt } = ConfigLoad.GlobalConfigData;
  vi.spyOn(ConfigLoad.GlobalConfigData, "getInt").mockImplementation(function (this: never, row) {
    return row === 11 ? 0 : getInt.call(ConfigLoad.GlobalConfigData, row);
  });
  const next = await open();
  expect(getVisibleTabs(next)).toEqual([1, 2, 3]);
  expect(next.tabs.getTabIdx()).toBe(1);
});

it("opens on the page and the card of a jump, but not again when the player returns to the page", async () => {
  for (const [jumpData, card] of [
    [3, LIFE_CARD_ID],
    ["3,1", MONTH_CARD_ID],
    [{ pIdx: 3, extra: { jumpData: { pIdx: 2 } } }, WEEK_CARD_ID],
  ] as const) {
    const window = await open(jumpData);
    expect(window.tabs.getTabIdx()).toBe(3);
    expect((await findOpenCard(window)).cfg?.ID).toEqual(card);
    const initView = vi.spyOn(findCardsView(window), "initView");
    window.tabs.changeTab(0);
    window.tabs.changeTab(3);
    expect(initView.mock.calls).toEqual([[undefined]]);
    window.close();
    await game.play(0.5);
  }
});

it("sells a card, gives its daily rewards, and counts down its days", async () => {
  const pay = vi.spyOn(GF, "gamePay").mockReturnValue(undefined);
  const window = await open("3,1");
  const page = await findOpenCard(window);
  expect(page.greenButton.active).toBe(true);
  expect(page.yellowButton.active).toBe(false);
  expect(page.time.text).toBe("");
  page.onClickBuy();
  game.clock.advance(500);
  page.onClickBuy();
  expect(pay).toHaveBeenCalledOnce();
  game.clock.advance(600);
  page.onClickBuy();
  expect(pay).toHaveBeenCalledTimes(2);

  await buy("MonthCard");
  await closeRewards();
  expect(page.greenButton.active).toBe(false);
  expect(page.yellowText.text).toBe("Claim");
  expect(page.redpoint.active).toBe(true);
  expect(Cards.hasPrivilegeCard(MONTH_CARD_ID)).toBe(true);
  expect(Cards.isCardRedByIdx(1)).toBe(true);
  game.tap(page.yellowButton);
  await closeRewards();
  expect(page.yellowText.text).toBe("Claimed");
  expect(page.redpoint.active).toBe(false);
  expect(isGray(page.yellowButton)).toBe(true);
  expect(page.time.text).toBe("Countdown: 29 days");

  const card = Cards.getPrivilegeCardDataById(MONTH_CARD_ID);
  if (card) card.ExpirtionTime = ServerTime.getServerTime() - 1;
  page.updateView();
  expect(page.greenButton.active).toBe(true);
  expect(page.greenText.text).toBe("$4.99");
});

it("offers a card's rewards again when the next day begins, even while the page is open", async () => {
  await buy("LifeCard");
  const window = await open(3);
  const page = await findOpenCard(window);
  const hour = Math.floor(ServerTime.getServerTime() / TIME_ONE_HOUR_SEC + 1) * TIME_ONE_HOUR_SEC;
  const card = Cards.getPrivilegeCardDataById(LIFE_CARD_ID);
  if (card) card.NextGetRewardTime = hour;
  page.updateView();
  game.clock.advance(hour * 1000 - ServerTime.getServerTimeMS() - 500);
  expect(page.yellowText.text).toBe("Claimed");
  expect(page.redpoint.active).toBe(false);
  await game.play(2.5);
  expect(page.yellowText.text).toBe("Claim");
  expect(page.redpoint.active).toBe(true);
});

it("shows no badge for cards that are disabled or unknown", async () => {
  await buy("LifeCard");
  expect(Cards.isWelfaresPrivilegeCardsRed()).toBe(true);
  expect(GameDataWelfares.isCanOpenPrivilegeCard()).toBe(true);
  SystemInfo.iosInAppPurchseCard = true;
  expect(Cards.isWelfaresPrivilegeCardsRed()).toBe(false);
  expect(GameDataWelfares.isCanOpenPrivilegeCard()).toBe(false);
  SystemInfo.iosInAppPurchseCard = false;
  expect(Cards.getPrivilegeCardStatus(9)).toBe(0);
  expect(Cards.getPrivilegeCardDataById(9)).toBe(null);
});

it("gives the free card's reward once a day", async () => {
  const window = await open("3,3");
  const page = await game.waitUntil(() => findCardsView(window)?.node.find("pages.welfare_card"));
  expect(Cards.isFreeItemRed()).toBe(true);
  game.tap(findNodeAt(page, "yellow:but"));
  await closeRewards();
  expect(Cards.isFreeItemRed()).toBe(false);
  expect(getTextAt(page, "yellow:but.face.label:lab")).toBe("Claimed");
});

it("lets the owner of the bundle claim all specials in one go", async () => {
  SystemInfo.hwDailyDisCount = true;
  const window = await open(0);
  await game.waitUntil(() => window.buyAllButton.active);
  expect(window.buyAllButton.active).toBe(true);
  expect(window.exchangeButton.active).toBe(true);
  expect(isGray(window.buyAllButton)).toBe(false);
  expect(window.formerPriceLabel.text).toBe("$12.39");
  expect(window.price.text).toBe("$9.99");
  const view = await game.waitUntil(() => window.node.find("pages.daily_discount_view"));
  game.tap(window.buyAllButton);
  await game.findWindow("daily_discount_window");
  await buy("MR60_new");
  await closeRewards();
  expect(ViewFactory.findView("daily_discount_window")).toHaveLength(0);
  expect(isGray(window.buyAllButton)).toBe(true);
  expect(GameDataWelfares.isDailyDiscountRed()).toBe(true);
  game.tap(findNodeAt(view, "bundle.claim:but"));
  await closeRewards();
  expect(GameDataWelfares.getDailySpecials().some(GameDataWelfares.canTakeDaily)).toBe(false);
  const tomorrow = TimeUtils.getResetTimeStamp() + TIME_ONE_DAY_MSEC;
  vi.spyOn(TimeUtils, "getResetTimeStamp").mockReturnValue(tomorrow);
  expect(GameDataWelfares.getDailySpecials().every(GameDataWelfares.canTakeDaily)).toBe(true);
  window.tabs.changeTab(1);
  await game.play(0.5);
  expect(window.buyAllButton.active).toBe(false);
  // The player has paid for seven days, even if the bundle is no longer sold.
  SystemInfo.hwDailyDisCount = false;
  expect(GameDataWelfares.hasBundle()).toBe(true);
});

it("opens the shop for the specials' coins, with the server's own configuration", async () => {
  const webServer = new WebServer();
  serveConfig(webServer);
  const address = `http://127.0.0.1:${await webServer.listen(0, "127.0.0.1")}/api/storage5/conf/get/ver?ver=local`;
  const { val } = (await (await fetch(address)).json()) as { val: string };
  webServer.server.closeAllConnections();
  webServer.server.close();
  SystemInfo.hwDailyDisCount = JSON.parse(val).hwDailyDisCount;
  player.record.MaxProgress = 220102011;
  game.tap((await open(0)).exchangeButton);
  const shop = await game.findWindow<GuildShopWindow>("guild_shop_window");
  expect(await game.waitUntil(() => shop.list.getCellDatalist()?.flat().length)).toBe(6);
  SystemInfo.hwDailyDisCount = false;
});

it("unlocks the next gift with each day with payments", async () => {
  await buy("MR06");
  await closeRewards();
  const window = await open(1);
  const list = await game.waitUntil(() =>
    window.node.find("pages.cumulative_recharge_view.list.view.content"),
  );
  await game.play(0.5);
  const getButtonStates = () =>
    list.children
      .slice(0, 2)
      .map((cell) => [findNodeAt(cell, "go:but").active, findNodeAt(cell, "done").active]);
  expect(GameDataWelfares.isRechargeRed()).toBe(true);
  game.tap(findNodeAt(list.children[0], "claim:but"));
  await closeRewards();
  expect(getButtonStates()).toEqual([
    [false, true],
    [true, false],
  ]);
  game.tap(findNodeAt(list.children[1], "go:but"));
  await game.play(0.5);
  expect(window.tabs.getTabIdx()).toBe(0);
});

it("shows the guide's pass when the fund page requests it", async () => {
  const fund = { getChapterPassId: () => "H5_P20551_MonthCard", bChapterByPass: vi.fn(() => false) };
  const getModule = bus.getModule.bind(bus) as (...args: unknown[]) => unknown;
  vi.spyOn(bus, "getModule").mockImplementation(((name: string, ...rest: unknown[]) =>
    name === "FundManager" ? fund : getModule(name, ...rest)) as never);
  const window = await open();
  Notifier.trigger(GameEventType.FUND_TOGGLE_SHOW, true);
  expect(window.passButton.active).toBe(true);
  expect(window.passPriceLabel.text).toBe("$4.99");
  fund.bChapterByPass.mockReturnValue(true);
  Notifier.trigger(GameEventType.FUND_PASS_BUY);
  expect(window.passPriceLabel.text).toBe("Purchased");
  expect(isGray(window.passButton)).toBe(true);
});

it("fits the help window to its text, and reports a missing text", async () => {
  openWindow("welfares_help_window", { name: "GuideBook" });
  const { node } = await game.findWindow<BaseWindow>("welfares_help_window");
  await game.play(0.5);
  const getHeight = (path: string) => findNodeAt(node, path).height;
  const list = getHeight("window.list");
  expect(list).toBeLessThan(480);
  expect(getHeight("window")).toEqual(list + 160);
  expect(getHeight("window.list.view.content")).toEqual(list);
  closeAllWindows();
  await game.play(0.5);

  const tip = vi.spyOn(GF, "showTip").mockReturnValue(undefined);
  openWindow("welfares_help_window", { name: "nothing" });
  await game.waitUntil(() => tip.mock.calls.length > 0);
  await game.play(0.5);
  expect(tip).toHaveBeenCalledWith("没有nothing对应的帮助");
  expect(ViewFactory.findView("welfares_help_window")).toHaveLength(0);
});

it("leads from an ad to the card that replaces ads", async () => {
  const callback = vi.fn();
  SystemInfo.ADPrivilege = MONTH_CARD_ID;
  let offer: Node | undefined;
  UIUtils.addView("ad_privilege_card_jump_view", hall.node, { callback }, (node) => {
    offer = node;
  });
  const jumpView = await game.waitUntil(() => offer);
  expect(jumpView.active).toBe(true);
  game.tap(findNodeAt(jumpView, "jump:but"));
  const window = await game.findWindow<WelfaresMainWindow>("welfares_main_window");
  await game.play(0.5);
  expect(callback).toHaveBeenCalledTimes(1);
  expect((await findOpenCard(window)).cfg?.ID).toBe(MONTH_CARD_ID);
  jumpView.destroy();
  SystemInfo.ADPrivilege = -1;
});
