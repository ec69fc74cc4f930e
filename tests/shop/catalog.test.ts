import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { gamedata_first_multi_recharge as recharge } from "#scripts/commons/shop/gamedata_first_multi_recharge";
import { type Product, ShopData, type StoreRow } from "#scripts/commons/shop/shop_data";
import { GameEntity } from "#scripts/entity/game_entity";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { ConfigData } from "#scripts/game_data/tables/config_data";
import { StoreConfigData } from "#scripts/game_data/tables/shop_tables";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { closeAllWindows } from "#scripts/global/windows/open_window";
import { type OpenGame, openGame } from "../support/open_game";

let game: OpenGame;

beforeAll(async () => {
  game = await openGame();
}, 60_000);

beforeEach(async () => {
  game = await openGame();
  await game.logIn(new GameEntity.GamePlayer());
  UserInfo.roleId = 7;
});

const getPlayerRecord = () => GameDataPlayer.getGamePlayer();

function buy(productId: string, count = 1) {
  const item = new GameEntity.ProductItem();
  item.BuyCount = count;
  getPlayerRecord().ProductMgr.add(ShopData.getProductInfo(productId)?.ID ?? 0, item);
}

it("offers the first recharge in tiers by an account's age and last digit", () => {
  const cases: [made: string, roleId: number, open: boolean][] = [
    ["2023-10-30 12:00:00", 14, false],
    ["2023-10-30 12:00:00", 15, true],
    ["2023-11-05 23:59:59", 15, true],
    ["2023-11-06 00:00:00", 15, false],
    ["2023-11-12 00:00:00", 14, true],
  ];
  for (const [createdAt, roleId, open] of cases) {
    getPlayerRecord().timeManger.CreateTime = ServerTime.getTimeStampByDate(createdAt);
    UserInfo.roleId = roleId;
    expect(recharge.isMultiRechargeOpen(), `${createdAt} ${roleId}`).toBe(open);
  }
  vi.spyOn(ConfigLoad.GlobalConfigData, "getString").mockReturnValue("");
  expect(recharge.isMultiRechargeOpen()).toBe(false);
  vi.restoreAllMocks();
});

it("shows products by stage, purchases and the age of the server", () => {
  const original = ShopData.StoreConfigData;
  const isShown = (condition: string, UnlockServerOpen = "") => {
    const row = { ID: 1, storeID: "1", productId: "any", condition, UnlockServerOpen };
    ShopData.StoreConfigData = new StoreConfigData([row as StoreRow]);
    return ShopData.bShowProduct("any");
  };
  getPlayerRecord().MaxProgress = 100;
  buy("H5_P20551_BS6");
  getPlayerRecord().UgcManager.serverOpenTime = ServerTime.getServerTimeMS() - 2 * TIME_ONE_DAY_MSEC;
  const cases: [condition: string, shown: boolean][] = [
    ["", true],
    ["1:100&3:100", true],
    ["1:101", false],
    ["1:101|2:H5_P20551_BS6", true],
    ["2:H5_P20551_BS30", false],
    // No operator takes precedence: this is (first or second) and third.
    ["1:1|1:1&3:99", false],
    ["4:5", false],
  ];
  for (const [condition, shown] of cases) expect(isShown(condition), condition).toBe(shown);
  expect(isShown("1:1", "2")).toBe(true);
  expect(isShown("1:1", "3")).toBe(false);
  ShopData.StoreConfigData = original;
});

it("sells a product as often as its cycle allows, but no old starter packs if the first recharge has tiers", () => {
  expect(ShopData.canBuyProduct("H5_P20551_Gift01_6")).toBe(true);
  buy("H5_P20551_Gift01_6");
  expect(ShopData.canBuyProduct("H5_P20551_Gift01_6")).toBe(false);
  buy("H5_P20551_BS30", 9);
  expect(ShopData.canBuyProduct("H5_P20551_BS30")).toBe(true);
  expect(ShopData.canBuyProduct("unknown")).toBe(false);
  expect(ShopData.canBuyProduct("H5_P20551_grow501", true)).toBe(true);
  getPlayerRecord().timeManger.CreateTime = ServerTime.getTimeStampByDate("2023-11-12 00:00:00");
  expect(ShopData.canBuyProduct("H5_P20551_grow501", true)).toBe(false);
});

it("returns the bonus of the next purchase", () => {
  expect(ShopData.getCurExtraReward("H5_P20551_BS30")).toBe(8800);
  buy("H5_P20551_BS30", 5);
  expect(ShopData.getCurExtraReward("H5_P20551_BS30")).toBe(1200);
  expect(ShopData.getLowestExtra("H5_P20551_BS30")).toBe(1200);
});

it("only offers products that are meant for the player's server", () => {
  const hasProducts = (serverId: number) => {
    UserInfo.serverId = serverId;
    return [11, 14].map((id) => ShopData.getProductsByStoreId(id).length > 0);
  };
  expect(hasProducts(4)).toEqual([true, false]);
  expect(hasProducts(5)).toEqual([false, true]);
});

it("shows the store's prices, or else those in the table", () => {
  const [firstProduct, secondProduct] = ["H5_P20551_BS30", "H5_P20551_DB30"].map(
    (id) => ShopData.getProductInfo(id) as Product,
  );
  expect(ShopData.getProductShowPrice(firstProduct)).toBe("$4.99");
  expect(ShopData.getProductsShowPrice([firstProduct, secondProduct])).toBe("$9.98");
  vi.spyOn(core.SDK, "getProductDetailByProductId").mockImplementation((id) =>
    id === firstProduct.productId ? { price: 5.01, symbol: "€" } : undefined,
  );
  expect(ShopData.getProductShowPrice(firstProduct)).toBe("€5.01");
  expect(ShopData.getProductsShowPrice([firstProduct, secondProduct])).toBe("€10");
  vi.restoreAllMocks();
  SystemInfo.useUSDollar = false;
  expect(ShopData.getProductShowPrice(firstProduct)).toBe("￥30");
});

it("confirms purchases, and then offers once to link the account", async () => {
  const listener = vi.fn();
  Notifier.listen(GameEventType.RECHARGE_SUCCESS, listener, listener);
  const showModal = vi.spyOn(core.UIUtils, "showModal").mockReturnValue(undefined);
  const Items = { 11012001: 80, 11011001: 6000 };
  core.SDK.payingState = 1;
  await game.server.respond("ShopRechargeNotify", { ProductId: "unknown", Items });
  await game.server.respond("ShopRechargeNotify", { ProductId: "H5_P20551_BS30", Items });
  expect(listener).toHaveBeenCalledTimes(2);
  expect(listener.mock.lastCall?.[0]).toMatchObject({
    ProductId: "H5_P20551_BS30",
    rewards: [
      { item: 11011001, count: 6000 },
      { item: 11012001, count: 80 },
    ],
  });
  expect(core.SDK.payingState).toBe(0);
  // The rewards are shown even though the windows that sold the products are closed.
  const getRewardWindows = () => ViewFactory.findView("reward_show_window");
  await game.waitUntil(() => getRewardWindows().length === 2);
  await game.play(2);
  expect(showModal, "the question waits for the rewards").not.toHaveBeenCalled();
  closeAllWindows();
  await game.play(2);
  expect(showModal).toHaveBeenCalledOnce();
  expect(ViewFactory.findView("account_channel_select_window")).toHaveLength(0);
  showModal.mockRestore();
  Notifier.ignore(GameEventType.RECHARGE_SUCCESS, listener, listener);
});

it("lets all players pay with token coins, or only those on a list", () => {
  Notifier.trigger(GameEventType.GAME_PLAYER_INIT);
  expect(UserInfo.showTokenPay).toBe(true);
  vi.spyOn(ConfigLoad.GlobalConfigData, "getInt").mockReturnValue(0);
  Notifier.trigger(GameEventType.GAME_PLAYER_INIT);
  expect(UserInfo.showTokenPay).toBe(false);
  ShopData.DBListConfigData = new ConfigData([
    { ID: 1, RoleID: Number(getPlayerRecord().PlayerUid), Attribute: "" },
  ]);
  Notifier.trigger(GameEventType.GAME_PLAYER_INIT);
  expect(UserInfo.showTokenPay).toBe(true);
  vi.restoreAllMocks();
});
