import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC, TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { GameDataPopWinds } from "#scripts/commons/hall/gamedata_pop_winds";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { gamedata_first_multi_recharge as Tiers } from "#scripts/commons/shop/gamedata_first_multi_recharge";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GuideManager } from "#scripts/guide/guide_manager";
import { DidezaMultiGift } from "#scripts/offers/recharge/dideza_multi_gift";
import Pack from "#scripts/offers/recharge/gamedata_first_recharge";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientMessageHandle } from "#scripts/protocol/client_message_handle";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { unopenedBoxes } from "#scripts/rewards/unopened_boxes";
import { getOrCreateStack } from "#server/game/bag";
import { createCreditPurchase } from "#server/game/shop/purchases";
import { type OpenGame, openGame } from "../support/open_game";
import { enterHall, startServices } from "../support/real_services";
import { getTextAt, isLit } from "../support/screen_contents";

const FIRST_TIER_ID = "H5_P20551_SC01_6";
const SECOND_TIER_ID = "H5_P20551_SC01_30";
const THIRD_TIER_ID = "H5_P20551_SC01_68";
const PACK_PRODUCT_ID = "H5_P20551_XGSC";
const { EndReason } = AppConst;

let game: OpenGame;
let services: ReturnType<typeof startServices>;
let icon: Node;
let record: NonNullable<ReturnType<ReturnType<typeof startServices>["players"]["get"]>>["record"];

beforeAll(async () => {
  game = await openGame();
  services = startServices();
  const player = services.signIn();
  // Set the highest VIP level, so that no level-up window appears between the others.
  if (player) getOrCreateStack(player.record, 11190101).Count = 10_000_000;
  // Disable the tutorial, which would catch the taps.
  SystemInfo.guideOpen = 0;
  const hall = await enterHall(game);
  record = services.players.get(1001)?.record as typeof record;
  icon = hall.mainView?.node.find("top.:wid.first_recharge") as Node;
}, 60_000);

beforeEach(() => {
  vi.restoreAllMocks();
  // Another test covers packs whose contents the player chooses.
  vi.spyOn(unopenedBoxes, "offerNextBox").mockReturnValue();
  vi.spyOn(core.UIUtils, "showModal").mockReturnValue(undefined);
  Tiers.index = 0;
  // Undo changes that the last test has made only in the client.
  const clientRecord = GameDataPlayer.getGamePlayer();
  clientRecord.MaxProgress = record.MaxProgress;
  clientRecord.timeManger.CreateTime = record.timeManger.CreateTime;
  Notifier.trigger(GameEventType.FIRST_RECHARGE_ENTRANCE);
});

/** Shows the client a player who has just unlocked the second tier. Returns the mock of their purchases. */
function unlockSecondTier() {
  GameDataPlayer.getGamePlayer().MaxProgress = 220103105;
  return vi.spyOn(ShopData, "getProductBuyCount").mockReturnValue(0);
}

async function setProgress(stage: number) {
  record.MaxProgress = stage;
  services.service.settleOnlinePlayers();
  await game.play(0.3);
}

async function buy(product: string) {
  createCreditPurchase(services.service)({ userId: 1001, product, extraProduct: "" });
  await game.play(0.3);
}

const isOpen = (name: string) => ViewFactory.findView(name).length > 0;

async function close(name: string) {
  (await game.findWindow<BaseWindow & { node: Node }>(name)).close();
  await game.play(0.5);
}

async function tapNode(window: { node: Node }, path: string) {
  game.tap(window.node.find(path) as Node);
  // Wait, because buttons are disabled for a moment after two quick taps.
  await game.play(0.5);
}

it("leads from the first tier to the pack after the last one", async () => {
  expect(icon.active).toBe(false);
  await setProgress(220101105);
  expect(icon.active).toBe(true);
  expect(Tiers.checkIsRed()).toBe(true);

  game.tap(icon.find("inner:but") as Node);
  const window = await game.findWindow<BaseWindow & { node: Node }>("first_multi_recharge_window");
  const findNode = (path: string) => window.node.find(`windowNode.${path}`) as Node;
  const getVisibleTabs = () => [1, 2, 3].map((tier) => findNode(`multi_tog.tog${tier}`).active);
  const getButtonText = () => findNode("buy:but.face.label:lab").getComponent<Label>("Label")?.text;
  expect(getVisibleTabs()).toEqual([true, false, false]);
  expect(findNode("limit:lab").opacity).toBe(255);
  expect(getButtonText()).toMatch(/^ Buy Now\n.+/);

  // The response to the login took three seconds, so the client's clock is slow.
  ServerTime.setime(ServerTime.getServerTimeMS() - 3000);
  await buy(FIRST_TIER_ID);
  expect(getVisibleTabs()).toEqual([true, true, false]);
  expect(findNode("limit:lab").opacity).toBe(0);
  expect(getButtonText()).toBe("Claim All");
  const isClaimButtonVisible = () => findNode("first_multi_recharge_item.bg_item0.claim:but").active;
  expect(isClaimButtonVisible()).toBe(true);
  await tapNode(window, "windowNode.first_multi_recharge_item.bg_item0.claim:but");
  await close("reward_show_window");
  expect(isClaimButtonVisible()).toBe(false);
  expect(findNode("first_multi_recharge_item.bg_item0.received").active).toBe(true);
  const getTabBadges = () => [1, 2].map((tier) => findNode(`multi_tog.tog${tier}.redpoint`).active);
  expect(getTabBadges()).toEqual([false, true]);
  expect(getButtonText()).toBe("Claimed");
  expect(Tiers.checkIsRed()).toBe(true);
  await tapNode(window, "windowNode.multi_tog.tog2");
  expect([getTabBadges(), isLit("MultiCanGetAndNewTog")], "one tab not visited").toEqual([
    [false, false],
    true,
  ]);
  Tiers.markVisited(THIRD_TIER_ID);
  await game.play(0.2);
  expect(isLit("MultiCanGetAndNewTog")).toBe(false);

  // The next day's reward arrives while the window is open, three seconds late by the slow clock.
  game.clock.advance(TIME_ONE_DAY_MSEC + 3000);
  await game.play(2);
  expect(getTabBadges()).toEqual([true, false]);
  expect(isLit("MultiCanGetAndNewTog")).toBe(true);

  await buy(SECOND_TIER_ID);
  await tapNode(window, "windowNode.multi_tog.tog3");
  await buy(THIRD_TIER_ID);
  await close("first_multi_recharge_window");
  Tiers.showPopup();
  const openWindows = ViewFactory.findView("first_multi_recharge_window");
  expect(openWindows, "no popup for a bought offer").toEqual([]);
  for (const tier of record.ActivityManager.MultiRechargeMgr.MultiRechargeItems.values())
    tier.UnLockTime -= 2 * TIME_ONE_DAY_SEC;
  services.service.settleOnlinePlayers();
  await game.play(0.3);
  expect(DidezaMultiGift.isOpen()).toBe(false);
  Tiers.popWindow();
  const last = await game.findWindow<BaseWindow & { node: Node }>("first_multi_recharge_window");
  await tapNode(last, "windowNode.buy:but");
  await close("reward_show_window");
  await close("first_multi_recharge_window");
  expect(Tiers.checkCanGetReward()).toBe(false);
  expect(DidezaMultiGift.isOpen()).toBe(true);
  expect(icon.active).toBe(true);
  // A new phone doesn't know which tabs were visited. They no longer exist, so there is no badge for them.
  vi.spyOn(Tiers, "togFirstTime").mockReturnValue(1);
  expect(Tiers.checkIsRed()).toBe(false);

  game.tap(icon.find("inner:but") as Node);
  for (const gift of ["H5_P20551_SCSTEP_328", "H5_P20551_SCSTEP_648"]) {
    await game.findWindow("dideza_multi_gift_window");
    expect(DidezaMultiGift.getCanBuyGift()).toEqual([gift]);
    // The changed record closes the window first, but the rewards are still shown.
    await buy(gift);
    await close("reward_show_window");
    await game.play(1.5);
  }
  expect(isOpen("dideza_multi_gift_window")).toBe(false);
  expect(icon.active).toBe(false);
}, 60_000);

it("opens on the tier that a victory has unlocked", () => {
  const countPurchases = unlockSecondTier();
  expect(Tiers.checkPopWindow(220103105)).toBe(false);
  expect(Tiers.checkPopWindow(220103104, true)).toBe(false);
  expect(Tiers.index).toBe(0);
  expect(Tiers.checkPopWindow(220103105, true)).toBe(true);
  expect(Tiers.index).toBe(1);
  countPurchases.mockReturnValue(1);
  expect(Tiers.checkPopWindow(220103105, true)).toBe(false);
});

it("offers a tier after the victory that unlocks it", () => {
  vi.spyOn(Tiers, "canShowEntrance").mockReturnValue(true);
  unlockSecondTier();
  const queueOffer = vi.spyOn(GameDataPopWinds, "queueOffer").mockReturnValue();
  for (const [reason, ID] of [
    [EndReason.Lose, 220103105],
    [EndReason.Win, 1],
    [EndReason.Win, 220103105],
  ])
    Notifier.trigger(GameEventType.GAME_FIGHT_END, reason as never, { ID } as never);
  expect(queueOffer).toHaveBeenCalledExactlyOnceWith(Tiers.showPopup);
});

it("unlocks the single pack by the account's A/B test group", () => {
  const isUnlock = vi.spyOn(SystemLock, "isUnlock").mockReturnValue(true);
  const getUnlockKey = (CreateTime: number, roleId: number) => {
    GameDataPlayer.getGamePlayer().timeManger.CreateTime = CreateTime;
    vi.spyOn(UserInfo, "roleId", "get").mockReturnValue(roleId as never);
    Pack.checkOpen();
    return isUnlock.mock.lastCall?.[0];
  };
  const end = Date.UTC(2023, 6, 8, 23, 59, 59) / 1000;
  expect(getUnlockKey(end - TIME_ONE_DAY_SEC, 7)).toBe("H5_XGSCA");
  expect(getUnlockKey(end - TIME_ONE_DAY_SEC, 8)).toBe("H5_XGSCB");
  expect(getUnlockKey(end + TIME_ONE_DAY_SEC, 7)).toBe("H5_XGSC");
});

it("shows the single pack once, hints at it after lost fights, and marks its gloop as new", async () => {
  vi.spyOn(Tiers, "isMultiRechargeOpen").mockReturnValue(false);
  vi.spyOn(Pack, "checkOpen").mockReturnValue(true);
  vi.spyOn(GuideManager, "isGuiding").mockReturnValue(false);
  const sendTcp = vi.spyOn(ClientMessageHandle, "sendTcp");
  const packRecord = GameDataPlayer.getGamePlayer().FirstRechargeManager;
  const countHints = (reason: number, fight: object) => {
    sendTcp.mockClear();
    Notifier.trigger(GameEventType.GAME_FIGHT_END, reason as never, fight as never);
    return sendTcp.mock.calls.filter(([message]) => message === ClientProtocols.FirstRechargePatFace).length;
  };
  const stage = { ID: 1, Type: AppConst.MainFieldType, BossFieldID: 0 };
  // The offer waits until the change in fighting power has disappeared.
  await game.play(2);
  expect(countHints(EndReason.Win, stage)).toBe(1);
  const pack = await game.findWindow<BaseWindow & { node: Node }>("first_recharge_window");
  expect(getTextAt(pack, "window.listPrice.price:lab"), "list price next to $0.99").toBe("$1.49");
  packRecord.PatFaceFirstPop = 1;
  expect(countHints(EndReason.Win, stage)).toBe(0);
  expect(countHints(EndReason.Lose, stage)).toBe(1);
  expect(countHints(EndReason.Lose, { ...stage, Type: 9 })).toBe(0);
  packRecord.IconTipShowCnt = 3;
  expect(countHints(EndReason.Lose, stage)).toBe(0);

  // The pack would appear again after the next fight, but the player buys it first.
  packRecord.PatFaceFirstPop = 0;
  countHints(EndReason.Win, stage);
  await buy(PACK_PRODUCT_ID);
  await close("reward_show_window");
  await game.play(2);
  expect(isOpen("first_recharge_window")).toBe(false);
  expect(GameDataRole.newGloop).toBeGreaterThan(0);
  packRecord.IconTipShowCnt = 0;
  expect(countHints(EndReason.Lose, stage)).toBe(0);
});

it("opens again after its window was destroyed without being closed", async () => {
  Pack.popWindow();
  const window = await game.findWindow<BaseWindow>("first_recharge_window");
  window.root?.destroy();
  Pack.popWindow();
  await close("first_recharge_window");
});
