import { beforeEach, expect, it, vi } from "vitest";
import { Prefab } from "#engine/prefab";
import { scheduler } from "#engine/scheduler";
import { featureButton } from "#kit/feature_buttons";
import { Notifier } from "#scripts/client_core/events/notifier";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC, TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { TimeScheduler } from "#scripts/client_core/time/time_scheduler";
import { GameDataPopWinds } from "#scripts/commons/hall/gamedata_pop_winds";
import { GameEntity } from "#scripts/entity/game_entity";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import type { PopUpOffer } from "#scripts/global/definitions/event_payloads";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { GuideManager } from "#scripts/guide/guide_manager";
import Gifts, { type OfferRow } from "#scripts/offers/limited_gifts/gamedata_time_limit";
import "#scripts/offers/limited_gifts/main";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { getOfferImagePath } from "#scripts/offers/limited_gifts/offer_images";
import { TimeLimitEntrance } from "#scripts/offers/limited_gifts/time_limit_entrance";
import { TimeLimitItem } from "#scripts/offers/limited_gifts/time_limit_item";
import type { TimeLimitWindow } from "#scripts/offers/limited_gifts/time_limit_window";
import { type OpenGame, openGame } from "../support/open_game";

const WINDOW_NAME = "time_limit_window";
/**
 * Row ID of a dated offer. All dated offers share a group. The offers for stages have one each, with equal
 * priorities.
 */
const DATED_ID = 9;
const DATED_ID_2 = 10;
const DATED_ID_3 = 11;
const GROUP_100_OFFER_ID = 1;
const GROUP_101_OFFER_ID = 2;

let game: OpenGame;
let icon: TimeLimitEntrance;

beforeEach(async () => {
  vi.restoreAllMocks();
  // No other window is waiting, so offers are shown immediately.
  vi.spyOn(GameDataPopWinds, "queueOffer").mockImplementation((show) => show());
  game = await openGame();
  Gifts.setWindow();
  Gifts.clearIds();
  // Remove the last test's offers. Otherwise, the login would announce them.
  GameDataPlayer.getGamePlayer().TimeLimitMgr.clear();
  await game.logIn(new GameEntity.GamePlayer());
  icon = createIcon();
}, 60_000);

function createIcon() {
  const node = UIUtils.instantiate(new Prefab(featureButton("time_limit", "", "Limited")));
  game.roots.view.addChild(node);
  const giftEntrance = node.addComponent(TimeLimitEntrance);
  giftEntrance.init();
  return giftEntrance;
}

const getProductId = (id: number) => ConfigLoad.TimeLimitConfigData.getOne(id)?.productId ?? "";
const isOpen = (name: string) => ViewFactory.findView(name).length > 0;
const getListedIds = () => {
  const rows = Object.values(ConfigLoad.TimeLimitConfigData.getAll());
  return rows.filter(({ productId }) => Gifts.getLimitGift(productId)).map(({ ID }) => ID);
};
const getCards = (window: TimeLimitWindow) =>
  window.content.children.map((node) => node.getComponent(TimeLimitItem) as TimeLimitItem);

function addOffer(id: number, seconds = TIME_ONE_HOUR_SEC, LockTime = 0) {
  const gift = new GameEntity.TimeLimitItem();
  const ExpireTime = ServerTime.getServerTime() + seconds;
  Object.assign(gift, { ID: id, ProductId: getProductId(id), Type: 4, LockTime, ExpireTime });
  GameDataPlayer.getGamePlayer().TimeLimitMgr.add(id, gift);
}

function markSoldOut(...ids: number[]) {
  const products = ids.map(getProductId);
  vi.spyOn(ShopData, "canBuyProduct").mockImplementation((id) => !products.includes(id));
}

it("lists each group's best valid offer, sorted by group, and counts down to the earliest end", async () => {
  addOffer(DATED_ID, -1);
  addOffer(DATED_ID_2, 2 * TIME_ONE_HOUR_SEC);
  addOffer(DATED_ID_3, TIME_ONE_HOUR_SEC);
  addOffer(GROUP_101_OFFER_ID, 5 * TIME_ONE_HOUR_SEC);
  addOffer(GROUP_100_OFFER_ID, 4 * TIME_ONE_HOUR_SEC);
  addOffer(99_999);
  Gifts.refresh();
  expect(getListedIds()).toEqual([GROUP_100_OFFER_ID, GROUP_101_OFFER_ID, DATED_ID_2]);
  const window = await game.findWindow<TimeLimitWindow>(WINDOW_NAME);
  const translate = (key = "") => I18N.getCfgString(key);
  const names = [DATED_ID_2, GROUP_100_OFFER_ID, GROUP_101_OFFER_ID].map((id) =>
    translate(ShopData.getProductInfo(getProductId(id))?.displayName),
  );
  expect(getCards(window).map(({ nameText }) => nameText.text.replace(/<.*?>/g, ""))).toEqual(names);
  expect(icon.node.active).toBe(true);
  expect(icon.time.text).toBe("2 h 0 min");
});

it("prefers the earlier one of two equal offers", () => {
  const row = ConfigLoad.TimeLimitConfigData.getOne(DATED_ID);
  const [laterProduct, earlierProduct] = [DATED_ID, DATED_ID_2].map(getProductId);
  addOffer(DATED_ID, TIME_ONE_HOUR_SEC, 20);
  addOffer(DATED_ID_2, TIME_ONE_HOUR_SEC, 10);
  vi.spyOn(ConfigLoad.TimeLimitConfigData, "getOne").mockReturnValue(row);
  Gifts.initData();
  expect([laterProduct, earlierProduct].map((product) => Gifts.getLimitGift(product)?.ID)).toEqual([
    undefined,
    DATED_ID_2,
  ]);
});

it("announces new offers once at the start of the game, but not during a guide", () => {
  const offers: PopUpOffer[] = [];
  const isPopupRequested = () => {
    Notifier.trigger(GameEventType.POP_WINDOW_START);
    return offers.filter(({ type }) => type === "popgift").at(-1)?.show;
  };
  Notifier.listen(GameEventType.POP_WINDOW_COLLECT, (offer) => offers.push(offer), offers);
  const guide = vi.spyOn(GuideManager, "isGuiding").mockReturnValue(true);
  isPopupRequested();
  addOffer(DATED_ID);
  Notifier.trigger(GameEventType.GAME_PLAYER_INIT);
  expect(isPopupRequested()).toBe(false);
  guide.mockReturnValue(false);
  Gifts.clearIds();
  Notifier.trigger(GameEventType.GAME_PLAYER_INIT);
  expect(isPopupRequested()).toBe(true);
  expect(isPopupRequested()).toBe(false);
  markSoldOut(DATED_ID);
  Notifier.trigger(GameEventType.GAME_DATA_SHOP);
  const greeting = offers.findLast(({ type }) => type === "popgift");
  expect(greeting?.popCallback(), "no popup for a sold-out offer").toBe(false);
  Notifier.ignoreScope(offers);
});

it("announces two new offers in one window, and none that the player has already seen", async () => {
  const queuedOffers: (() => void)[] = [];
  vi.mocked(GameDataPopWinds.queueOffer).mockImplementation((show) => void queuedOffers.push(show));
  const showWaitingOffers = () => {
    for (const show of queuedOffers.splice(0)) show();
  };
  addOffer(DATED_ID);
  addOffer(GROUP_100_OFFER_ID);
  // Each new offer changes the record, which refreshes the list of offers.
  Gifts.refresh();
  Gifts.refresh();
  showWaitingOffers();
  const window = await game.findWindow<TimeLimitWindow>(WINDOW_NAME);
  expect(getCards(window)).toHaveLength(2);
  window.close();
  await game.play(0.5);

  addOffer(GROUP_101_OFFER_ID);
  Gifts.refresh();
  Gifts.popWindow();
  (await game.findWindow<TimeLimitWindow>(WINDOW_NAME)).close();
  await game.play(0.5);
  showWaitingOffers();
  await game.play(0.5);
  expect(isOpen(WINDOW_NAME)).toBe(false);
});

it("doesn't announce an offer that appears in the open window, which closes with the last one", async () => {
  addOffer(DATED_ID);
  Gifts.refresh();
  const window = await game.findWindow<TimeLimitWindow>(WINDOW_NAME);
  addOffer(GROUP_100_OFFER_ID);
  Gifts.refresh();
  expect(getCards(window)).toHaveLength(2);
  markSoldOut(DATED_ID, GROUP_100_OFFER_ID);
  Notifier.trigger(GameEventType.GAME_DATA_SHOP);
  await game.play(0.5);
  expect(isOpen(WINDOW_NAME)).toBe(false);
  expect(icon.node.active).toBe(false);
  vi.restoreAllMocks();
  Gifts.refresh();
  await game.play(0.5);
  expect(isOpen(WINDOW_NAME)).toBe(false);
});

it("opens a new window if the last one was destroyed without being closed", async () => {
  addOffer(DATED_ID);
  Gifts.refresh();
  const window = await game.findWindow<TimeLimitWindow>(WINDOW_NAME);
  window.root?.destroy();
  addOffer(GROUP_100_OFFER_ID);
  Gifts.refresh();
  expect(getCards(await game.findWindow<TimeLimitWindow>(WINDOW_NAME))).toHaveLength(2);
});

it("opens with the remaining offers when one ends, even if the hall's icon was recreated", async () => {
  addOffer(DATED_ID, 3);
  addOffer(GROUP_100_OFFER_ID);
  Gifts.initData();
  icon.node.destroy();
  icon = createIcon();
  expect(icon.node.active).toBe(true);
  await game.play(1);
  expect(isOpen(WINDOW_NAME)).toBe(false);
  await game.play(4);
  const window = await game.findWindow<TimeLimitWindow>(WINDOW_NAME);
  expect(getCards(window)).toHaveLength(1);
  expect(getListedIds()).toEqual([GROUP_100_OFFER_ID]);
});

it("shows offers again when a clock that was ahead has been corrected", async () => {
  addOffer(GROUP_100_OFFER_ID);
  Gifts.initData();
  TimeScheduler.init();
  await game.play(1);
  for (const [days, isShown] of [
    [3, false],
    [-3, true],
  ] as const) {
    game.clock.advance(days * TIME_ONE_DAY_MSEC);
    await game.play(2);
    expect(getListedIds().length > 0).toEqual(isShown);
    expect(icon.node.active).toEqual(isShown);
  }
  scheduler.unscheduleAll(TimeScheduler);
});

it("shows the items of a purchase even if its offer has disappeared", async () => {
  addOffer(DATED_ID);
  Gifts.refresh();
  const window = await game.findWindow<TimeLimitWindow>(WINDOW_NAME);
  const pay = vi.spyOn(GF, "gamePay").mockReturnValue(undefined);
  game.tap(getCards(window)[0].buyButton);
  expect(pay).toHaveBeenCalledWith(ShopData.getProductInfo(getProductId(DATED_ID)));
  markSoldOut(DATED_ID);
  Notifier.trigger(GameEventType.GAME_DATA_SHOP);
  await game.play(0.5);
  await game.server.respond("ShopRechargeNotify", {
    ProductId: getProductId(DATED_ID),
    Items: { 11011001: 3000 },
  });
  await game.findWindow("reward_show_window");
  expect(ViewFactory.findView("reward_show_window")).toHaveLength(1);
});

it("chooses the layout of a card by its number of rewards", async () => {
  addOffer(DATED_ID);
  Gifts.refresh();
  const [card] = getCards(await game.findWindow<TimeLimitWindow>(WINDOW_NAME));
  const gift = Gifts.getLimitGift(getProductId(DATED_ID));
  const product = ShopData.getProductInfo(getProductId(DATED_ID));
  const shownLayouts = [3, 2, 4, 5].map((count) => {
    const content = Array(count).fill("11011001:5");
    vi.spyOn(ShopData, "getProductInfo").mockReturnValue({ ...product, content } as typeof product);
    if (gift) card.init(gift);
    const view = [card.twoView, card.smallView, card.bigView].filter(({ active }) => active);
    return [view.map(({ name }) => name).join(), view[0].children.filter(({ active }) => active).length];
  });
  expect(shownLayouts).toEqual([
    ["two_item_view", 3],
    ["two_item_view", 2],
    ["small_item_view", 4],
    ["big_item_view", 5],
  ]);
  expect(card.buyButton.x).toBe(0);
  expect(card.buyButton.y).toBe(-100);
  expect(card.timeGroup.y).toBe(-30);
});

it("finds the image for each kind of offer", () => {
  vi.spyOn(console, "error").mockReturnValue(undefined);
  const createRow = (type: number, condition: string) => ({ ID: 1, type, condition }) as OfferRow;
  const images = [
    getOfferImagePath({ spineID: "own" }, createRow(4, "")),
    getOfferImagePath({ spineID: "" }, createRow(4, "2026-12-01 00:00:00,2030-12-31 23:59:59")),
    getOfferImagePath({ spineID: "" }, createRow(9, "11070001|11070011,100")),
    getOfferImagePath({ spineID: "" }, createRow(9, ",100")),
  ];
  const names = ["own", "type_4", "type_9_11070001", "type_1"];
  expect(images).toEqual(names.map((name) => `images/hall/time_limit/${name}`));
});

it("opens the offer for a fight once, and not if it can't be bought", async () => {
  addOffer(DATED_ID);
  Gifts.initData();
  Gifts.checkGiftPop(10);
  expect(isOpen(WINDOW_NAME)).toBe(false);
  vi.mocked(GameDataPopWinds.queueOffer).mockImplementationOnce((show) => {
    const canBuy = vi.spyOn(ShopData, "canBuyProduct").mockReturnValue(false);
    show();
    canBuy.mockRestore();
  });
  Gifts.checkGiftPop(4);
  expect(isOpen(WINDOW_NAME), "no popup for a sold-out offer").toBe(false);
  Gifts.checkGiftPop(4);
  const window = await game.findWindow<TimeLimitWindow>(WINDOW_NAME);
  window.close();
  await game.play(0.5);
  Gifts.checkGiftPop(4);
  await game.play(0.5);
  expect(isOpen(WINDOW_NAME)).toBe(false);
  SystemInfo.showShop = 0;
  expect(createIcon().node.active).toBe(false);
});
