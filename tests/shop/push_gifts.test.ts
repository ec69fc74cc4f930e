import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ShopData, type StoreRow } from "#scripts/commons/shop/shop_data";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { StoreConfigData } from "#scripts/game_data/tables/shop_tables";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GameDataPushGift } from "#scripts/shop/gamedata_push_gift";
import type { PushGiftWindow } from "#scripts/shop/push_gift_window";
import { type OpenGame, openGame } from "../support/open_game";

let game: OpenGame;
let nextPlayerUid = 100;

/** Each test has a new player, who hasn't seen any packs yet. */
beforeEach(async () => {
  vi.restoreAllMocks();
  game = await openGame();
  const record = new GameEntity.GamePlayer();
  record.PlayerUid = nextPlayerUid++;
  await game.logIn(record);
}, 60_000);

const countWindows = () => ViewFactory.findView("push_gift_window").length;

function setProducts(...rows: [productId: string, popcondition: string][]) {
  const products = rows.map(([productId, popcondition], index) => ({
    ID: index + 1,
    storeID: "4",
    productId,
    popcondition,
    condition: "",
    serverGroup: [],
  }));
  const realProducts = ShopData.StoreConfigData;
  onTestFinished(() => {
    ShopData.StoreConfigData = realProducts;
  });
  ShopData.StoreConfigData = new StoreConfigData(products as unknown as StoreRow[]);
}

async function setProgress(stage: number) {
  GameDataPlayer.getGamePlayer().MaxProgress = stage;
  Notifier.trigger(GameEventType.UPDATE_MAX_PROGRESS);
  await game.play(0.2);
}

it("offers the pack of a main quest once", async () => {
  const isDone = vi.spyOn(GameDataTask, "isMainTaskUnlock").mockReturnValue(false);
  GameDataPushGift.init();
  GameDataPushGift.init();
  Notifier.trigger(GameEventType.TASK_MAIN_FINISH);
  await game.play(0.2);
  expect(countWindows()).toBe(0);
  isDone.mockImplementation((id) => id === 51010040);
  Notifier.trigger(GameEventType.TASK_MAIN_FINISH);
  const window = await game.findWindow<PushGiftWindow>("push_gift_window");
  expect(window.content.children).toHaveLength(1);
  window.close();
  await game.play(1);
  GameDataPushGift.init();
  Notifier.trigger(GameEventType.TASK_MAIN_FINISH);
  await game.play(0.5);
  expect(countWindows()).toBe(0);
});

it("shows simultaneous packs together, and later ones afterwards", async () => {
  setProducts(
    ["H5_P20551_Gift01_6", "1:10"],
    ["H5_P20551_Gift02_12", "1:5&1:10"],
    ["H5_P20551_Gift03_18", "1:20"],
  );
  GameDataPushGift.init();
  await setProgress(10);
  const window = await game.findWindow<PushGiftWindow>("push_gift_window");
  const countVisibleCards = () => window.content.children.filter((card) => card.active).length;
  expect(countVisibleCards()).toBe(2);
  await setProgress(20);
  expect(countVisibleCards()).toBe(2);
  window.close();
  const next = await game.findWindow<PushGiftWindow>("push_gift_window");
  expect(next.content.children.filter((card) => card.active)).toHaveLength(1);
  next.close();
  await game.play(1);
  expect(countWindows()).toBe(0);
});

it("never shows packs that came up during the tutorial, and none if the shop is disabled", async () => {
  setProducts(["H5_P20551_Gift01_6", "1:10"], ["H5_P20551_Gift02_12", "1:30"]);
  const guide = bus.getModule("GuideManager" as string) as { isGuiding(): boolean };
  const isGuiding = vi.spyOn(guide, "isGuiding").mockReturnValue(true);
  GameDataPushGift.init();
  await setProgress(10);
  isGuiding.mockReturnValue(false);
  await setProgress(11);
  expect(countWindows()).toBe(0);
  expect(core.Storage.getItem(`ShowGift_1_${nextPlayerUid - 1}`)).toBeTruthy();
  SystemInfo.showShop = 0;
  const parse = vi.spyOn(GameDataPushGift, "parseShowData");
  GameDataPushGift.init();
  expect(parse).not.toHaveBeenCalled();
});
