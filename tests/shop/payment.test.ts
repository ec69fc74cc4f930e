import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { game as engine } from "#engine/game";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { TIME_ONE_MIN_MSEC } from "#scripts/client_core/time/time_const";
import { type Product, ShopData } from "#scripts/commons/shop/shop_data";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { MsgBoxWindow } from "#scripts/global/windows/msg_box_window";
import type { TokenCoinPayWindow } from "#scripts/shop/token_coin_pay_window";
import { payWithCoins } from "#scripts/shop/token_payment";
import { getOrCreateStack, give } from "#server/game/bag";
import { GEM_ID, TOKEN_COIN_ID } from "#server/game/items";
import type { Player } from "#server/game/player";
import { createCreditPurchase } from "#server/game/shop/purchases";
import { type OpenGame, openGame } from "../support/open_game";
import { enterHall, resetGame, startServices } from "../support/real_services";

const GIFT_PRODUCT = "H5_P20551_Gift01_6";

let game: OpenGame;
let services: ReturnType<typeof startServices>;
const onBought = vi.fn();

const getProduct = (id: string) => ShopData.getProductInfo(id) as Product;
const countOrders = () => game.hostCalls.filter(([method]) => method === "getPayReq").length;

async function grantItem(itemId: number, count: number) {
  give((services.players.get(1001) as Player).record, [{ itemId, count }]);
  services.service.deliver();
  await game.play(0.2);
}

beforeAll(async () => {
  game = await openGame();
  services = startServices();
  services.signIn();
  await enterHall(game);
  Notifier.listen(GameEventType.RECHARGE_SUCCESS, onBought, onBought);
}, 60_000);

beforeEach(async () => {
  getOrCreateStack((services.players.get(1001) as Player).record, TOKEN_COIN_ID).Count = 0;
  services.service.deliver();
  await resetGame(game);
  // No order is open, and none was made before.
  core.SDK.payingState = 0;
  game.hostCalls.length = 0;
  onBought.mockClear();
});

it("delivers a product once for each paid order", async () => {
  const credit = createCreditPurchase(services.service);
  const pay = (id: string) => credit({ userId: 1001, product: id, extraProduct: "" });
  GF.gamePay(getProduct(GIFT_PRODUCT));
  GF.gamePay(getProduct(GIFT_PRODUCT));
  expect(countOrders()).toBe(1);
  expect(onBought).not.toHaveBeenCalled();
  const gems = GameDataPlayer.getItemCount(GEM_ID);
  expect(pay(GIFT_PRODUCT)).toBe(true);
  await game.play(0.3);
  expect(onBought).toHaveBeenCalledOnce();
  expect(GameDataPlayer.getItemCount(GEM_ID)).toBe(gems + 1500);
  expect(ShopData.canBuyProduct(GIFT_PRODUCT)).toBe(false);
  expect(pay(GIFT_PRODUCT)).toBe(false);
  expect(pay("unknown")).toBe(false);
  // The store's response only ends the wait, and doesn't deliver the items again.
  core.SDK.onPayResponse({ errCode: 0 });
  await game.play(0.3);
  expect(onBought).toHaveBeenCalledOnce();
});

it("gives nothing for a canceled order, and delivers items once if the connection was lost", async () => {
  const PACK_PRODUCT = "H5_P20551_Gift02_12";
  const countGems = () => GameDataPlayer.getItemCount(GEM_ID);
  const gems = countGems();
  GF.gamePay(getProduct(PACK_PRODUCT));
  core.SDK.onPayResponse({ errCode: 1, errStr: "" });
  await game.play(0.3);
  expect(countOrders()).toBe(1);
  expect(countGems()).toEqual(gems);

  GF.gamePay(getProduct(PACK_PRODUCT));
  // The connection is dead, but the server doesn't know yet.
  const decodeMessage = vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
  createCreditPurchase(services.service)({ userId: 1001, product: PACK_PRODUCT, extraProduct: "" });
  services.disconnect();
  decodeMessage.mockRestore();
  core.SDK.onPayResponse({ errCode: 0 });
  const paid = services.players.get(1001)?.record.BagManager.get(GEM_ID)?.Count ?? 0;
  expect(paid).toBeGreaterThan(gems);
  await game.play(1.5);
  services.reconnect();
  await game.waitUntil(() => countGems() !== gems);
  const popup = await game.findWindow<MsgBoxWindow>("msg_box_window");
  expect(popup.content.text).toBe("Purchase Complete");
  await game.tapAndWait(popup.right);
  expect(countOrders()).toBe(2);
  expect(countGems()).toEqual(paid);
  expect(ShopData.canBuyProduct(PACK_PRODUCT)).toBe(false);
  expect(core.SDK.getPayingState()).toBeFalsy();
});

it("shows items from an absence once, when the player is back in the hall", async () => {
  const getPurchaseReports = () =>
    ["reward_show_window", "msg_box_window"].filter((name) => ViewFactory.findView(name).length > 0);
  services.disconnect();
  createCreditPurchase(services.service)({ userId: 1001, product: "H5_P20551_Gift03_18", extraProduct: "" });
  const { scene } = engine;
  const { name } = scene;
  scene.name = "login_scene";
  services.signIn();
  await services.delayResponses(() => game.play(1));
  await game.play(1);
  expect(getPurchaseReports()).toEqual([]);
  scene.name = name;
  const window = await game.findWindow<BaseWindow>("reward_show_window");
  expect(window.showParam).toMatchObject({
    rewards: expect.arrayContaining([{ item: GEM_ID, count: 6500 }]),
  });
  expect(getPurchaseReports()).toEqual(["reward_show_window"]);
  window.close();
  services.signIn();
  await game.play(1);
  expect(getPurchaseReports()).toEqual([]);
});

/** Products by case. The tiers of the first recharge bring no items until their rewards are claimed. */
it.each<[moment: string, product: string, buy: (credit: () => void) => unknown, reports: string[]]>([
  [
    "in its open window, which shows the result",
    "SC01_6",
    async (credit) => {
      await game.openWindow("first_multi_recharge_window");
      credit();
    },
    [],
  ],
  ["after its window was closed", "SC01_30", (credit) => credit(), ["Purchase Complete"]],
  [
    "while the connection is lost",
    "SC01_68",
    (credit) => {
      services.disconnect();
      credit();
      services.signIn();
    },
    ["Purchase Complete"],
  ],
  [
    "during the login",
    "Gift06_68",
    (credit) => {
      services.signIn();
      credit();
    },
    ["reward_show_window"],
  ],
  [
    "over a slow connection",
    "Gift05_30",
    (credit) => {
      const hasReceivedAll = vi.spyOn(services.service, "hasReceivedAll");
      hasReceivedAll.mockImplementationOnce(async (_id, timeoutMs = 0) => timeoutMs > TIME_ONE_MIN_MSEC);
      credit();
    },
    ["reward_show_window"],
  ],
  [
    "over a dead connection",
    "Gift07_68",
    async (credit) => {
      vi.spyOn(services.service, "hasReceivedAll").mockResolvedValueOnce(false);
      const decodeMessage = vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
      credit();
      await game.play(0.1);
      decodeMessage.mockRestore();
      services.signIn();
    },
    ["reward_show_window"],
  ],
])("confirms a purchase once: %s", async (_moment, name, buy, reports) => {
  const getReports = () => [
    ...ViewFactory.findView("reward_show_window").map((view) => view.name),
    ...ViewFactory.findView("msg_box_window").map(
      (view) => (view.getMainComp() as MsgBoxWindow).content.text,
    ),
  ];
  const product = `H5_P20551_${name}`;
  await buy(() => createCreditPurchase(services.service)({ userId: 1001, product, extraProduct: "" }));
  await game.play(1);
  expect(getReports()).toEqual(reports);
  expect(ShopData.canBuyProduct(product)).toBe(false);
  await resetGame(game);
  services.signIn();
  await game.play(1);
  expect(getReports()).toEqual([]);
});

it("uses token coins if there are enough, and charges each purchase once", async () => {
  await grantItem(TOKEN_COIN_ID, 98);
  GF.gamePay(getProduct("H5_P20551_Daily01_6"));
  expect(countOrders()).toBe(1);
  core.SDK.payingState = 0;
  onBought.mockClear();
  await grantItem(TOKEN_COIN_ID, 101);
  const done = vi.fn();
  GF.gamePay(getProduct("H5_P20551_Daily01_6"), undefined, done);
  const window = await game.findWindow<TokenCoinPayWindow>("token_coin_pay_window");
  expect((window.price as Label).text).toBe("99");
  const pay = window.node.find("window.buttons.pay:but");
  if (!pay) throw new Error("the window has no pay button");
  game.tap(pay);
  window.onClickPay();
  window.close();
  await game.play(1);
  expect(GameDataPlayer.getItemCount(TOKEN_COIN_ID)).toBe(100);
  expect(onBought).toHaveBeenCalledOnce();
  expect(onBought.mock.lastCall?.[0]).toMatchObject({ ProductId: "H5_P20551_Daily01_6" });
  expect(done).toHaveBeenCalledOnce();
});

it("the window for token coins stays open after a refusal, and can pay again", async () => {
  const window = await game.openWindow<TokenCoinPayWindow>("token_coin_pay_window", {
    prodInfo: getProduct("H5_P20551_Gift04_30"),
  });
  window.onClickPay();
  await game.play(0.5);
  expect(onBought).not.toHaveBeenCalled();
  expect(ViewFactory.findView("token_coin_pay_window")).toHaveLength(1);
  await grantItem(TOKEN_COIN_ID, 499);
  window.onClickPay();
  await game.play(0.5);
  expect(onBought).toHaveBeenCalledOnce();
});

it("the window for token coins shows every item of a large pack", async () => {
  const LARGEST_PRODUCT = "H5_P20551_Week09_328";
  const window = await game.openWindow<TokenCoinPayWindow>("token_coin_pay_window", {
    prodInfo: getProduct(LARGEST_PRODUCT),
  });
  await game.waitUntil(() => window.goods.children.length === 6);
  await game.play(0.5);
  const { width } = window.goods.parent as Node;
  for (const { x, width: itemWidth } of window.goods.children)
    expect(window.goods.scale * (Math.abs(x) + itemWidth / 2)).toBeLessThan(width / 2);
  window.close();
});

it("closes the window for token coins after the purchase, even if it was opened again in the meantime", async () => {
  const DAILY_PRODUCT = "H5_P20551_Daily05_12";
  await grantItem(TOKEN_COIN_ID, 499);
  await game.openWindow("token_coin_pay_window", { prodInfo: getProduct(DAILY_PRODUCT) });
  void payWithCoins(DAILY_PRODUCT, () => {});
  await game.play(0.5);
  expect(ShopData.getProductBuyCount(DAILY_PRODUCT)).toBe(1);
  expect(ViewFactory.findView("token_coin_pay_window")).toHaveLength(0);
});

it("closes the window for token coins if the connection is lost, because they may have been spent already", async () => {
  await grantItem(TOKEN_COIN_ID, 499);
  const window = await game.openWindow<TokenCoinPayWindow>("token_coin_pay_window", {
    prodInfo: getProduct("H5_P20551_Daily04_6"),
  });
  const decodeMessage = vi.spyOn(core.TCP, "decodeMessage").mockReturnValue([]);
  window.onClickPay();
  services.disconnect();
  decodeMessage.mockRestore();
  await game.waitUntil(() => {
    services.reconnect();
    return core.TCP.isOpened();
  });
  await game.play(1);
  expect(ViewFactory.findView("token_coin_pay_window")).toHaveLength(0);
});
