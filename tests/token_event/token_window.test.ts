import { beforeEach, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { core } from "#scripts/client_core/modules/core_module";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { finishPurchase } from "#scripts/commons/shop/finish_purchase";
import { GameEntity } from "#scripts/entity/game_entity";
import { ActivityTimeState } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { JumpTarget } from "#scripts/global/definitions/jump";
import { JumpModule } from "#scripts/global/definitions/jump_module";
import { TokenData } from "#scripts/offers/token_event/token_data";
import type { TokenRewardTips } from "#scripts/offers/token_event/token_reward_tips";
import type { TokenWindow } from "#scripts/offers/token_event/token_window";
import { GEM_ID, TOKEN_COIN_ID } from "#server/game/items";
import { type OpenHall, openHall, recordEvents } from "../hall/open_hall";
import { findNodeAt } from "../support/screen_contents";

const SMALL_PACK_ID = "H5_P20551_DB328";
const LARGE_PACK_ID = "H5_P20551_DB648";

let hall: OpenHall;

/** Sets the number of counted coins, and changes the bag, which notifies the window. */
async function setCountedCoins(coins: number) {
  hall.record.ActivityManager.GameTokenActMgr.GameTokenNum = coins;
  const item = hall.record.BagManager.get(TOKEN_COIN_ID) ?? new GameEntity.GameItem();
  Object.assign(item, { ItemId: TOKEN_COIN_ID, Count: item.Count + 1 });
  if (!hall.record.BagManager.get(TOKEN_COIN_ID)) hall.record.BagManager.add(TOKEN_COIN_ID, item);
  await hall.sync();
}

beforeEach(async () => {
  hall = await openHall();
  // Disable the tutorial, which would catch the taps.
  SystemInfo.guideOpen = 0;
  const claimed = hall.record.ActivityManager.GameTokenActMgr.ProgressRewards;
  claimed.add(1, 1);
  claimed.add(2, 1);
  await setCountedCoins(299.5);
});

const open = () => hall.openWindow<TokenWindow>("token_window");
const getText = (node: Node) => node.getComponent<Label>("Label")?.text;
const getBadge = () => RedDotSystem.getInstance().getRedDot("Token");
/** Returns the marks of each tier as digits: mask, tick and badge. */
const getMarks = ({ tierCells }: TokenWindow) =>
  tierCells.children.map((cell) =>
    ["mask", "received", "redpoint"]
      .map((mark) => Number(findNodeAt(cell, `reward:but.${mark}`).active))
      .join(""),
  );

it("gives a tier's reward as soon as there are enough coins", async () => {
  const window = await open();
  expect(getMarks(window)).toEqual(["110", "110", "100", "100", "100", "100"]);
  expect(window.progressText.text).toBe("Token Coins: 299.50/3000");
  expect(getBadge()).toBe(0);
  await setCountedCoins(300);
  expect(getMarks(window)[2]).toBe("001");
  expect(window.progressText.text).toBe("Token Coins: 300.00/3000");
  expect(getBadge()).toBe(1);

  const reward = findNodeAt(window.tierCells.children[2], "reward:but");
  hall.tap(reward);
  hall.tap(reward);
  expect(hall.takeRequests("GetGameTokenProcessReward")).toEqual([
    { name: "GetGameTokenProcessReward", RewardId: 3 },
  ]);
  hall.record.ActivityManager.GameTokenActMgr.ProgressRewards.add(3, 1);
  await hall.sync();
  const items = { 11014001: 5, [GEM_ID]: 5000 };
  await hall.server.respond("GetGameTokenProcessReward", { Code: 0, RewardId: 3, Items: items });
  const popup = await hall.findWindow<BaseWindow>("reward_show_window");
  expect(popup.showParam.rewards).toEqual([
    { item: GEM_ID, count: 5000 },
    { item: 11014001, count: 5 },
  ]);
  expect(getMarks(window)[2]).toBe("110");
  expect(getBadge()).toBe(0);

  // The next response is lost with the connection, but after the login the record shows that the tier was
  // claimed.
  hall.record.ActivityManager.GameTokenActMgr.ProgressRewards.add(4, 1);
  await hall.logIn(hall.record);
  expect(getMarks(window)[3]).toBe("110");
});

it("sells packs in the store, and shows the larger one's contents once its chest has come down", async () => {
  const window = await open();
  const order = vi.spyOn(core.SDK, "createOrder").mockReturnValue(undefined as never);
  hall.tap(findNodeAt(window.node, "packs.buy:but"));
  await hall.play(0.5);
  hall.tap(findNodeAt(window.node, "packs.toggles.Toggle2"));
  await hall.play(0.5);
  expect(window.packPriceLabel.text).toBe("$99.99");
  hall.tap(findNodeAt(window.node, "packs.buy:but"));
  expect(order.mock.calls.map(([product]) => product.productId)).toEqual([SMALL_PACK_ID, LARGE_PACK_ID]);

  const buy = (productId: string) => finishPurchase(productId, { [TOKEN_COIN_ID]: 1 });
  const countRewardWindows = () => ViewFactory.findView("reward_show_window").length;
  buy(SMALL_PACK_ID);
  expect(countRewardWindows()).toBe(1);
  expect(window.giftOverlay.active).toBe(false);
  (await hall.findWindow<BaseWindow>("reward_show_window")).close();
  await hall.play(0.5);
  buy(LARGE_PACK_ID);
  expect(countRewardWindows()).toBe(0);
  expect(window.giftOverlay.active).toBe(true);
  (await hall.findWindow<BaseWindow>("reward_show_window")).close();
  await hall.play(0.5);
  expect(window.giftOverlay.active).toBe(false);
});

it("leads to the shop, and to the celebration if there is one", async () => {
  const selected = recordEvents(GameEventType.HALL_SELECT_VIEW);
  const jumps: unknown[] = [];
  let response = 0;
  JumpModule.registerTarget(JumpTarget.NationalDay, {
    onHandleJump(data, extra) {
      jumps.push(data);
      extra?.onJumpCheck?.(response);
    },
  });
  const tap = async (path: string) => {
    const window = await open();
    hall.tap(findNodeAt(window.node, path));
    await hall.play(0.5);
    return ViewFactory.findView("token_window").length;
  };
  const getShopPages = () =>
    selected.splice(0).map(([, options]) => (options as { jumpData: unknown }).jumpData);
  expect(await tap("token:but")).toBe(0);
  expect(getShopPages()).toEqual([{ pages: 1 }]);
  expect(ViewFactory.findView("gift_item_tips")).toEqual([]);
  expect(await tap("celebration.enter:but")).toBe(0);
  expect(getShopPages()).toEqual([]);
  expect(await tap("celebration.exchange:but")).toBe(0);
  expect(jumps).toEqual([undefined, { actId: 15 }]);
  response = 1;
  expect(await tap("celebration.enter:but")).toBe(0);
  expect(getShopPages()).toEqual([{ pages: 3 }]);
  expect(await tap("celebration.exchange:but")).toBe(1);
  JumpModule.unregisterTarget(JumpTarget.NationalDay);
  SystemInfo.showShop = 0;
  expect(await tap("token:but")).toBe(1);
  expect(getShopPages()).toEqual([]);
});

it("closes and removes its badge when the event ends, but still shows a pending purchase", async () => {
  await setCountedCoins(300);
  expect(TokenData.isOpen()).toBe(true);
  expect(getBadge()).toBe(1);
  await open();
  const time = TokenData.getActTimeData();
  vi.spyOn(time as NonNullable<typeof time>, "getTimeCmpInfo").mockReturnValue({
    state: ActivityTimeState.ended,
  } as never);
  core.SDK.payingState = 1;
  await hall.play(1.5);
  expect(ViewFactory.findView("token_window")).toHaveLength(0);
  expect(TokenData.isOpen()).toBe(false);
  expect(getBadge()).toBe(0);
  await hall.server.respond("ShopRechargeNotify", {
    ProductId: SMALL_PACK_ID,
    Items: { [TOKEN_COIN_ID]: 3280 },
  });
  const window = await hall.findWindow<BaseWindow>("reward_show_window");
  expect(window.showParam.rewards).toEqual([{ item: TOKEN_COIN_ID, count: 3280 }]);
  vi.restoreAllMocks();
  SystemInfo.tokenPreallocationOpen = 0;
  expect(TokenData.isOpen()).toBe(false);
});

it("shows the contents of a chest on the side that has room", async () => {
  const showTip = async (y: number) => {
    const tips = await hall.openWindow<TokenRewardTips>("token_reward_tips", {
      itemId: 11080228,
      isBox: true,
      pos: { x: 340, y },
      itemList: [{ ItemId: GEM_ID, Count: 5000 }],
    });
    const { tipBg, tipArrow, contents, node } = tips;
    const point = node.toLocal(340, y).y;
    const layout = [Math.sign(tipBg.y - point), Math.sign(tipArrow.scaleY), tipBg.x + tipBg.width / 2];
    expect(getText(findNodeAt(contents.children[0], "num"))).toBe("X5000");
    tips.close();
    await hall.play(0.3);
    return layout;
  };
  expect(await showTip(560)).toEqual([-1, -1, 350]);
  expect(await showTip(-560)).toEqual([1, 1, 350]);
});
