import { expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { FieldStateConfig } from "#scripts/battle/definitions/battle_rows";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ViewManager } from "#scripts/client_core/screens/view_manager";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { FightEventType } from "#scripts/fight/fight_events";
import { GameDataGuide } from "#scripts/game_data/gamedata_guide";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GuideFlagType } from "#scripts/game_data/guide_flags";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { closeAllWindows } from "#scripts/global/windows/open_window";
import { GuideManager } from "#scripts/guide/guide_manager";
import type { FightResultFail } from "#scripts/hall/fight_result_fail";
import { BlessingData } from "#scripts/offers/blessings/blessing_data";
import { AppConst } from "#scripts/protocol/app_const";
import { type OpenHall, openHall, recordEvents } from "./open_hall";

/** `BossFieldID` of a stage that is the boss fight itself. */
const BOSS = -1;
const HEROES_TAB = 0;

it("suggests what the player can already do after a lost fight, and leads there", async () => {
  const hall = await openHall();
  // Disable the guide, which would greet the new player and catch the taps.
  SystemInfo.guideOpen = 0;
  const openAdvice = async () => {
    const window = await hall.openWindow<FightResultFail>("fight_result_fail");
    const items = window.items.filter(({ active }) => active);
    return { items, texts: items.map((item) => item.find("text:lab")?.getComponent<Label>("Label")?.text) };
  };
  const tapGo = async (item: Node) => {
    hall.tap(item.find("go:but") as Node);
    await hall.play(0.5);
  };
  const jumps = recordEvents(GameEventType.HALL_SELECT_VIEW);

  const earlyAdvice = await openAdvice();
  expect(earlyAdvice.texts).toEqual(["Level up your heroes", "Raise ATK and HP"]);
  await tapGo(earlyAdvice.items[1]);
  expect(jumps).toEqual([]);

  SystemInfo.unLockAll = true;
  // After a defeat in the Heavenly Palace, the advice opens while another window is open.
  await hall.openWindow("hall_menu_window");
  const lateAdvice = await openAdvice();
  expect(lateAdvice.items).toHaveLength(4);
  await tapGo(lateAdvice.items[1]);
  expect(jumps).toMatchObject([[0, { jumpData: { pages: 1 } }]]);
  await hall.waitUntil(() => ViewFactory.getAllViews(true).length === 0);
});

it("the advice opens after a lost boss fight, at most once an hour, and not while the guide is active", async () => {
  const hall = await openHall();
  core.Storage.setItem("POP_RESULT_FAIL_TIME", 0);
  const guiding = vi.spyOn(GuideManager, "isGuiding").mockReturnValue(true);
  /** Loses a fight. Returns whether the advice has opened by itself. */
  const lose = async (BossFieldID: number, Type: number = AppConst.MainFieldType) => {
    const stage = { Type, BossFieldID, Map: "grass" } as FieldStateConfig;
    Notifier.trigger(FightEventType.BEGIN, stage, 60_000);
    Notifier.trigger(FightEventType.END, AppConst.EndReason.Lose, stage, 0, "");
    await hall.play(0.5);
    const [window] = ViewFactory.findView("fight_result_fail");
    (window?.getMainComp() as FightResultFail | undefined)?.close();
    // Close the message about the defeat now. No server responds here, so the connection would be lost before
    // it closes by itself.
    closeAllWindows();
    await hall.waitUntil(() => !ViewManager.existWindowAndView());
    return window !== undefined;
  };
  expect(await lose(BOSS)).toBe(false);
  guiding.mockReturnValue(false);
  expect(await lose(5)).toBe(false);
  expect(await lose(BOSS, AppConst.WorldBossType)).toBe(false);
  const leaving = vi.spyOn(GameViewFactory, "isMoving", "get").mockReturnValue(true);
  expect(await lose(BOSS), "no advice while a page is moving").toBe(false);
  leaving.mockRestore();
  expect(await lose(BOSS)).toBe(true);
  expect(await lose(BOSS)).toBe(false);
});

it("the advice closes when a fight of another kind begins, and doesn't open if it loads after that", async () => {
  const hall = await openHall();
  const isOpen = () => ViewFactory.findView("fight_result_fail").length > 0;
  const begin = (Type: number) =>
    Notifier.trigger(
      FightEventType.BEGIN,
      { Type, BossFieldID: 5, Map: "grass" } as FieldStateConfig,
      60_000,
    );
  await hall.openWindow<FightResultFail>("fight_result_fail");
  begin(AppConst.MainFieldType);
  await hall.play(0.5);
  expect(isOpen()).toBe(true);
  begin(AppConst.ArenaPVPType);
  await hall.waitUntil(() => !isOpen());
  ViewFactory.popWindow("fight_result_fail");
  begin(AppConst.ArenaPVPType);
  await hall.play(1);
  expect(isOpen(), "advice that is still loading does not open").toBe(false);
});

it("shows a message after each lost fight, whatever window is open", async () => {
  const hall = await openHall();
  const stage = { Type: AppConst.MainFieldType, BossFieldID: 5, Map: "grass" } as FieldStateConfig;
  const tip = vi.spyOn(GF, "showTip").mockReturnValue();
  const window = await hall.openWindow<BaseWindow>("set_up_window");
  Notifier.trigger(FightEventType.BEGIN, stage, 60_000);
  Notifier.trigger(FightEventType.END, AppConst.EndReason.Lose, stage, 0, "");
  expect(tip.mock.calls.map(([text]) => text)).toEqual(["i18n_860"]);
  window.close();
  tip.mockRestore();
});

/**
 * Returns functions that begin and lose fights of the main line, by triggering the events that the hall
 * listens to.
 */
function createFightTriggers(hall: OpenHall) {
  const stage = { Type: AppConst.MainFieldType, BossFieldID: BOSS, Map: "grass" } as FieldStateConfig;
  const begin = async (BossFieldID: number, Type: number = AppConst.MainFieldType) => {
    Notifier.trigger(FightEventType.BEGIN, { ...stage, BossFieldID, Type } as FieldStateConfig, 60_000);
    await hall.play(0.5);
  };
  const lose = async () => {
    await begin(BOSS);
    Notifier.trigger(FightEventType.END, AppConst.EndReason.Lose, stage, 0, "");
    hall.record.CurProgressLoop = 1;
    await hall.sync();
    await hall.waitUntil(() => !ViewManager.existWindowAndView());
    await begin(5);
  };
  return { begin, lose };
}

it("gives advice after a lost boss fight, and points at the boss's button when another attempt could succeed", async () => {
  const hall = await openHall({ coins: 100 });
  GuideManager.skipGudie();
  core.Storage.setItem("POP_RESULT_FAIL_TIME", ServerTime.getServerTimeMS());
  const power = vi.spyOn(GameDataPlayer, "getFP").mockReturnValue(110);
  const { begin, lose } = createFightTriggers(hall);
  await lose();
  await hall.waitUntil(() => GuideManager.current?.id === -3);
  await begin(BOSS, AppConst.DungeonTypeCoin);
  expect(GuideManager.current, "no hint during another fight").toBeUndefined();
  await begin(5);
  await hall.waitUntil(() => GuideManager.current?.id === -3);
  const window = await hall.openWindow<BaseWindow>("set_up_window");
  await hall.play(0.5);
  expect(GuideManager.current, "no hint while a window is open").toBeUndefined();
  window.close();
  await hall.waitUntil(() => GuideManager.current?.id === -3);
  Notifier.trigger(GameEventType.HALL_SELECT_VIEW, HEROES_TAB);
  await hall.play(0.5);
  expect(GuideManager.current, "no hint while a page is open").toBeUndefined();
  Notifier.trigger(GameEventType.HALL_SELECT_VIEW, HEROES_TAB);
  await hall.play(0.5);
  await begin(5);
  await hall.waitUntil(() => GuideManager.current?.id === -3);
  await hall.play(0.5);
  hall.tap(hall.scene.node);
  await hall.play(0.5);
  // The power has hardly changed, so another attempt would end like the last one.
  power.mockReturnValue(120);
  Notifier.trigger(GameEventType.GAME_DATA_PROP);
  await hall.waitUntil(() => GuideManager.current?.id === -1);
  power.mockReturnValue(300);
  Notifier.trigger(GameEventType.GAME_DATA_PROP);
  await hall.waitUntil(() => GuideManager.current?.id === -4);
  hall.tap(hall.find("main.hall_main_view.fighting.boss_view.call:but"));
  await hall.play(0.5);
  expect(GuideManager.current).toBeUndefined();
});

it("points at the chest with the AFK rewards after a defeat without coins, once for each defeat", async () => {
  const hall = await openHall();
  GuideManager.skipGudie();
  GameDataGuide.setGuideFlag(GuideFlagType.Defeat);
  core.Storage.setItem("POP_RESULT_FAIL_TIME", ServerTime.getServerTimeMS());
  const { begin, lose } = createFightTriggers(hall);
  const setGatheredMinutes = (minutes: number) => {
    hall.record.HookRewardManger.GoldGetRewardTime = ServerTime.getServerTime() - 60 * minutes;
    return hall.sync();
  };
  await setGatheredMinutes(1);
  await lose();
  expect(GuideManager.current, "no hint for an almost empty chest").toBeUndefined();
  await setGatheredMinutes(20);
  await begin(5);
  expect(GuideManager.current?.id).toBe(-5);
  await hall.tapPath("main.hall_main_view.top.:wid.idle_reward.inner:but");
  expect(hall.takeRequests().map(({ name }) => name)).toContain("Get_Hook_Reward");
  await hall.server.respond("Get_Hook_Reward", { Code: 1 });
  await begin(5);
  expect(GuideManager.current).toBeUndefined();
  await lose();
  expect(GuideManager.current?.id).toBe(-5);
});

it("points at an upgrade as soon as the player can pay for all levels that the guide asks for", async () => {
  const hall = await openHall();
  GuideManager.skipGudie();
  GameDataGuide.setGuideFlag(GuideFlagType.Defeat);
  core.Storage.setItem("POP_RESULT_FAIL_TIME", ServerTime.getServerTimeMS());
  const { begin, lose } = createFightTriggers(hall);
  await lose();
  const level = GameDataPlayer.getGamePlayerPropLevel("AttackProp");
  const [first, second] = [level, level + 1].map((each) => GameDataPlayer.getPropCost("AttackProp", each));
  const coins = vi.spyOn(GameDataPlayer, "getCoinShowItemCount").mockReturnValue(first + second - 1);
  await begin(5);
  expect(GuideManager.current).toBeUndefined();
  coins.mockReturnValue(first + second);
  await begin(5);
  expect(GuideManager.current?.id).toBe(-1);
  coins.mockRestore();
});

it("shows a defeated player the free blessings first, until they are claimed", async () => {
  const hall = await openHall();
  GuideManager.skipGudie();
  GameDataGuide.setGuideFlag(GuideFlagType.Defeat);
  core.Storage.setItem("POP_RESULT_FAIL_TIME", ServerTime.getServerTimeMS());
  const isBlessingAvailable = vi.spyOn(BlessingData, "isBlessingAvailable").mockReturnValue(true);
  const { begin, lose } = createFightTriggers(hall);
  vi.spyOn(SystemLock, "isUnlock").mockImplementation((key) => key === SystemTargetType.BLESSING_ICON);
  await begin(5);
  await lose();
  await hall.waitUntil(() => GuideManager.current?.id === -6);
  // The player may have claimed the blessings in a window that opened by itself.
  const window = await hall.openWindow<BaseWindow>("set_up_window");
  isBlessingAvailable.mockReturnValue(false);
  window.close();
  await hall.waitUntil(() => GuideManager.current?.id !== -6);
});

it("gives no hints about the battlefield while a page is loading", async () => {
  const hall = await openHall();
  GuideManager.skipGudie();
  const proxy = { getMainComp: () => undefined } as ReturnType<typeof GameViewFactory.findView>[number];
  const findView = vi.spyOn(GameViewFactory, "findView").mockReturnValue([proxy]);
  GuideManager.forceStep(-3);
  expect(GuideManager.current).toBeUndefined();
  findView.mockReturnValue([]);
  GuideManager.forceStep(-3);
  expect(GuideManager.current?.id).toBe(-3);
  // End the hint when it is shown. Otherwise it would still be there in the next test.
  await hall.play(0.5);
  GuideManager.skipGudie();
});

it("covers the battlefield until the hero of the next fight has entered", async () => {
  const { find, play } = await openHall();
  const stage = { Type: AppConst.MainFieldType, BossFieldID: 5, Map: "grass" } as FieldStateConfig;
  const end = async (reason: number) => {
    Notifier.trigger(FightEventType.END, reason, stage, 0, "");
    await play(1.1);
    return getCoverOpacity();
  };
  const getCoverOpacity = () => find("main.hall_main_view.fighting.mask").opacity;
  const { Break, Lose } = AppConst.EndReason;
  expect(getCoverOpacity()).toBe(255);
  for (const reason of [Break, Lose]) {
    Notifier.trigger(FightEventType.BEGIN, stage, 60_000);
    Notifier.trigger(FightEventType.ADD_PLAYER, 0, 100);
    await play(0.4);
    expect(getCoverOpacity()).toBe(0);
    expect(await end(reason)).toBe(255);
  }
});
