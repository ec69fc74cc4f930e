import { beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import { Component, component, findComponentClass } from "#engine/component";
import { Node } from "#engine/node";
import { touches } from "#engine/touch";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { FrameEvent, type ViewRequest } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import type { CommonItemCostView } from "#scripts/commons/goods/common_item_cost_view";
import { finishPurchase } from "#scripts/commons/shop/finish_purchase";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { GEM_ID } from "#server/game/items";
import { CROWN_ID, HERO_TICKET_ID } from "../support/items";
import { type OpenGame, openGame } from "../support/open_game";
import { findNodeAt, getTextAt } from "../support/screen_contents";

/** Products by ID, with their content and whether they can be bought. */
const products: Record<string, { content: string[]; canBuy: boolean }> = {
  small: { content: [`${GEM_ID}:1`], canBuy: true },
  large: { content: Array.from({ length: 5 }, () => `${GEM_ID}:1`), canBuy: true },
  gone: { content: [`${GEM_ID}:1`], canBuy: false },
};
const shop = {
  getProductInfo: (productId: string) => ({
    productId,
    displayName: productId,
    price: 6,
    us_price: 0.99,
    ...products[productId],
  }),
  canBuyProduct: (productId: string) => products[productId]?.canBuy ?? false,
  getCanBuyShopsByStoreId: () => Object.keys(products),
  getProductBuyCount: () => 1,
  getProductMaxBuy: (productId: string) =>
    productId === "large" ? -1 : 1 + Number(products[productId].canBuy),
  getProductShowPrice: () => "$0.99",
};

/** Calls to the mocked cards of the shop: the card's name, then what it shows. */
const cards: [name: string, ...shown: unknown[]][] = [];
function replaceCards() {
  for (const name of ["shop_day_item4", "shop_day_item5", "shop_gift_item", "time_limit_item"]) {
    @component(name)
    class Card extends Component {
      static resPath = "prefab/common/reward_item";
      note = (...shown: unknown[]) => void cards.push([name, ...shown]);
      initData = this.note;
      initUI = this.note;
      init = this.note;
    }
    void Card;
  }
}

let game: OpenGame;
const requests: ViewRequest[] = [];
Notifier.listen(FrameEvent.VIEW_EVENT, (request: ViewRequest) => requests.push(request));
const selectTab = vi.fn();
Notifier.listen(GameEventType.HALL_SELECT_VIEW, selectTab);

beforeAll(async () => {
  await openGame();
  replaceCards();
}, 60_000);

beforeEach(async () => {
  game = await openGame();
  ViewFactory.closeAllWindow();
  for (const list of [requests, cards]) list.length = 0;
  selectTab.mockClear();
  for (const [name, answer] of Object.entries(shop))
    vi.spyOn(ShopData, name as keyof typeof shop).mockImplementation(answer as never);
  vi.spyOn(GameDataPlayer, "getItemCount").mockReturnValue(100);
});

describe("the ways to obtain an item", () => {
  const open = (obtainWay: object) =>
    game.openWindow<BaseWindow>("obtain_window", {
      good_id: CROWN_ID,
      desc: "i18n_3",
      jump_fun: 0,
      icon: "daily",
      jump_desc: "i18n_189",
      productgroup: [""],
      ...obtainWay,
    });

  it.each([
    [0, { row: false, go: false, width: 0 }],
    [2, { row: true, go: true, width: 460 }],
    [3, { row: true, go: false, width: 630 }],
  ])("of the kind %i show %o", async (jump_fun, { row, go, width }) => {
    const window = await open({ jump_fun });
    expect(findNodeAt(window, "layout.func_item").active).toBe(row);
    if (!row) return;
    expect(findNodeAt(window, "layout.func_item.btn_go").active).toEqual(go);
    expect(findNodeAt(window, "layout.func_item.bg").width).toEqual(width);
  });

  // Declare the mine's window if this build lacks it, because a way that leads to a missing window isn't
  // offered.
  if (!findComponentClass("mine_main_window"))
    component("mine_main_window")(class Mine extends BaseWindow {});

  it.each([
    [1, [[1, { checkIndex: true }]], "show mine_main_window"],
    [2, [[2, { checkIndex: true }]], "hideAll undefined"],
    [4, [], "show daily_handbook_window"],
  ])("of the kind %i lead to their screen", async (jump_fun, tabs, view) => {
    const window = await open({ jump_fun });
    requests.length = 0;
    game.tap(findNodeAt(window, "layout.func_item.btn_go"));
    expect(selectTab.mock.calls).toEqual(tabs);
    expect(requests.map(({ action, name }) => `${action} ${name}`)).toContain(view);
    await game.waitUntil(() => !window.isShow);
  });

  it.each([
    [
      ["1:gone|small", "2:small"],
      ["shop_day_item4", expect.objectContaining({ type: 2 }), CROWN_ID],
    ],
    [
      ["1:gone", "1:small|large"],
      ["shop_day_item5", expect.objectContaining({ type: 3 }), CROWN_ID],
    ],
    [
      ["1:gone", "2:gone", "2:small"],
      ["shop_gift_item", { productId: "small" }],
    ],
    [
      ["1:gone|gone", "3:rare", "2:small"],
      ["time_limit_item", { gift: "rare" }],
    ],
  ])("offer the first available pack of %o", async (productgroup, card) => {
    bus.subModules.set("gamedata_time_limit", { getLimitGift: (gift: string) => ({ gift }) } as object);
    await open({ productgroup });
    await game.waitUntil(() => cards.length > 0);
    await game.play(0.3);
    expect(cards).toEqual([card]);
  });

  it("close after a purchase, and when the player taps outside", async () => {
    const window = await open({ jump_fun: 2 });
    const { x, y } = findNodeAt(window, "layout.func_item.func_des").worldPosition;
    const touch = (index: number) => {
      touches.start(1, x, index);
      touches.end(1, x, index);
    };
    touch(y);
    expect(window.isShow).toBe(true);
    finishPurchase("small", {});
    expect(window.isShow).toBe(true);
    await game.play(0.15);
    expect(window.isShow).toBe(false);
    const other = await open({ jump_fun: 2 });
    touch(600);
    expect(other.isShow).toBe(false);
  });
});

it("the shop of an event sells its packs", async () => {
  const jumpCallback = vi.fn();
  const pay = vi.spyOn(GF, "gamePay").mockReturnValue(undefined);
  const window = await game.openWindow<BaseWindow>("common_shop_window", {
    storeId: 16,
    itemId: GEM_ID,
    taskTitle: "i18n_189",
    taskDes: "i18n_11943",
    jumpCallback,
  });
  const rows = await game.waitUntil(() => {
    const { children } = findNodeAt(window, "window.board.list.view.content");
    return children.length === 3 && getTextAt(children[2], "name:lab") ? children : undefined;
  });
  expect(rows.map((row) => [getTextAt(row, "limit:lab"), getTextAt(row, "buy:but.face.label:lab")])).toEqual([
    ["Limit 1/2", "$0.99"],
    ["Unlimited", "$0.99"],
    ["Limit 0/1", "Sold Out"],
  ]);
  for (const row of rows) game.tap(row.find("buy:but") as Node);
  expect(pay.mock.calls.map(([{ productId }]) => productId)).toEqual(["small", "large"]);
  game.tap(findNodeAt(window, "window.task.go:but"));
  expect(jumpCallback).toHaveBeenCalledTimes(1);
  expect(window.isShow).toBe(false);
});

describe("the number of exchanges", () => {
  const open = (exchangeMaxCount: number, costItemCount: number) => {
    const callback = vi.fn();
    const param = {
      costItemId: GEM_ID,
      costItemCount,
      exchangeItemId: HERO_TICKET_ID,
      exchangeItemCount: 5,
      callback,
    };
    const window = game.openWindow<BaseWindow>("common_exchange_window", { ...param, exchangeMaxCount });
    return window.then((opened) => ({ window: opened, callback }));
  };

  it.each([
    [20, 30, 3],
    [2, 30, 2],
    [100_000, 1, 100],
  ])("is limited by maximum %i, price %i and the player's items to %i", async (max, price, maxCount) => {
    const { window, callback } = await open(max, price);
    game.tap(findNodeAt(window, "window.more"));
    expect(getTextAt(window.node, "window.count:lab")).toBe("2");
    game.tap(findNodeAt(window, "window.max:but"));
    const gain = await game.waitUntil(() => findNodeAt(window, "window.gain").getChildByName("reward_item"));
    await game.play(0.1);
    expect(getTextAt(window.node, "window.count:lab")).toBe(`${maxCount}`);
    expect(getTextAt(gain, "count")).toBe(`${5 * maxCount}`);
    game.tap(findNodeAt(window, "window.sure:but"));
    expect(callback.mock.calls).toEqual([[maxCount]]);
  });

  it("is confirmed once, in a window that stays open until the reward has arrived", async () => {
    const { window, callback } = await open(5, 1);
    let respond = () => {};
    callback.mockReturnValue(
      new Promise<void>((resolve) => {
        respond = resolve;
      }),
    );
    for (let taps = 0; taps < 3; taps++) {
      game.tap(findNodeAt(window, "window.sure:but"));
      await game.play(1.2);
    }
    expect(callback).toHaveBeenCalledTimes(1);
    expect(window.isShow).toBe(true);
    respond();
    await game.play(0.5);
    expect(window.isShow).toBe(false);
  });

  it("can't be chosen any more once the shops have new prices", async () => {
    const { window } = await open(5, 1);
    Notifier.trigger(FrameEvent.TIME_HOURLY);
    expect(window.isShow).toBe(true);
    vi.spyOn(ServerTime, "getServerTimeMS").mockReturnValue(TimeUtils.getResetTimeStamp());
    Notifier.trigger(FrameEvent.TIME_HOURLY);
    expect(window.isShow).toBe(false);
  });

  it.each([
    ["without enough items, but shows where to get more", 5, 101, [[GEM_ID]]],
    ["when the shop allows no more", 0, 101, []],
  ])("can't be chosen %s", async (_case, max, price, ways) => {
    const showWay = vi.spyOn(GF, "showObtainWay").mockClear().mockReturnValue(undefined);
    const { window, callback } = await open(max, price);
    expect(findNodeAt(window, "window.sure:but").getComponent<Button>("Button")?.interactable).toBe(false);
    game.tap(findNodeAt(window, "window.sure:but"));
    expect(callback.mock.calls).toEqual([]);
    expect(window.isShow).toBe(true);
    expect(showWay.mock.calls).toEqual(ways);
  });
});

it("a price is updated with the player's items", async () => {
  const holder = game.roots.window.addChild(new Node("holder"));
  GF.addView("common_item_cost_view", holder);
  const view = await game.waitUntil(
    () => holder.children[0]?.getComponent("common_item_cost_view") as unknown as CommonItemCostView,
  );
  const findLabel = () => view.node.find("count:lab")?.getComponent<Label>("Label");
  view.initParams({ itemId: GEM_ID, costCount: 150 });
  const red = findLabel()?.color;
  expect(findLabel()?.text).toBe("100/150");
  vi.spyOn(GameDataPlayer, "getItemCount").mockReturnValue(1500);
  Notifier.trigger(GameEventType.GAME_DATA_USER, { itemId: GEM_ID, itemType: 1 });
  expect(findLabel()?.text).toBe("1.5A/150");
  expect(findLabel()?.color === red).toBe(false);
});
