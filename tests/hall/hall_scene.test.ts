import { expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { component } from "#engine/component";
import { game as engine } from "#engine/game";
import { screenReveal } from "#engine/screen_reveal";
import type { Label } from "#engine/widgets/label";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { ViewManager } from "#scripts/client_core/screens/view_manager";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameDataManager } from "#scripts/commons/start/gamedata_manager";
import { FightEventType } from "#scripts/fight/fight_events";
import { GlobalData } from "#scripts/fight/global_data";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import { Const } from "#scripts/global/definitions/const2";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { FlyAnimCtr } from "#scripts/global/widgets/fly_anim_new";
import { GuideManager } from "#scripts/guide/guide_manager";
import { GuideTargetHandler } from "#scripts/guide/guide_target_handler";
import { COIN_ID } from "#server/game/items";
import { addPrefabs } from "../client_core/test_scene";
import { openHall, recordEvents } from "./open_hall";

const FIGHT = 1 << 24;

@component("curtain_window")
class CurtainWindow extends BaseWindow {
  static readonly resPath = "prefab/curtain_window";
  override displayType = DisplayType.FullCover;
}

@component("note_window")
class NoteWindow extends BaseWindow {
  static readonly resPath = "prefab/note_window";
}

function addWindows() {
  addPrefabs({ "prefab/curtain_window": { name: "curtain" }, "prefab/note_window": { name: "note" } });
  return [CurtainWindow, NoteWindow];
}

it("opens with the player's currencies, and reports once how long the start took", async () => {
  const ga = vi.spyOn(GALog, "ga").mockReturnValue();
  globalThis.startGameTime = clock.now() - 2000;
  const hall = await openHall({ coins: 12345 });
  const getText = (path: string) => hall.find(path).getComponent<Label>("Label")?.text;
  const counters = "node_item.node_item_layout.node_item_";
  const shownCounts = ["coin", "diamond", "token_coin"].map((name) => getText(`${counters}${name}.num`));
  expect(shownCounts).toEqual(["12.34A", "0", "0"]);
  const getStartReports = () => ga.mock.calls.filter(([event]) => event === "c_enter_hall");
  expect(getStartReports()).toEqual([["c_enter_hall", { enter_hall_time: expect.any(Number) }]]);
  expect(Number(getStartReports()[0][1]?.enter_hall_time)).toBeGreaterThanOrEqual(2);

  vi.restoreAllMocks();
  const laterReports = vi.spyOn(GALog, "ga").mockReturnValue();
  await openHall();
  expect(laterReports.mock.calls.map(([event]) => event)).not.toContain("c_enter_hall");
});

it("is hidden while more requests hide it than show it", async () => {
  const { find } = await openHall();
  const getOpacities = (...requests: boolean[]) => {
    for (const shown of requests) Notifier.trigger(GameEventType.HALL_OPACITY, shown);
    return ["main", "node_top", "node_bottom", "node_item", "guide_main"].map((name) => find(name).opacity);
  };
  const fullOpacities = Array(5).fill(255);
  const hidden = Array(5).fill(0);
  expect(getOpacities(false, false, true)).toEqual(hidden);
  expect(getOpacities(true)).toEqual(fullOpacities);
  // If a request to show the hall comes first, it cancels the next request to hide it.
  expect(getOpacities(true)).toEqual(fullOpacities);
  expect(getOpacities(false)).toEqual(fullOpacities);
  expect(getOpacities(false)).toEqual(hidden);
});

it("isn't drawn behind a screen that covers everything", async () => {
  const { find, scene, openWindow, play } = await openHall();
  addWindows();
  const cameras = recordEvents(GameEventType.BATTLE_SCENE_CAMERA);
  const getState = () => [
    scene.fightCamera.mask,
    GlobalData.FightCameraVisibility,
    ...["bg", "main", "node_top", "guide_main"].map((name) => find(name).opacity),
  ];
  const covered = [0, false, 0, 0, 0, 0];
  await openWindow("note_window");
  expect(getState()).toEqual([FIGHT, true, 255, 255, 255, 255]);
  const window = await openWindow<CurtainWindow>("curtain_window");
  expect(getState()).toEqual(covered);
  // A hall that was hidden in the meantime must not reappear with the battle.
  Notifier.trigger(GameEventType.HALL_OPACITY, false);
  window.close();
  await play(0.5);
  expect(getState()).toEqual([FIGHT, true, 255, 0, 0, 0]);
  Notifier.trigger(GameEventType.HALL_OPACITY, true);
  expect(getState()).toEqual([FIGHT, true, 255, 255, 255, 255]);
  expect(cameras).toEqual([[0], [FIGHT]]);
});

it("makes way for a screen that covers everything, without an empty frame in between", async () => {
  const { scene, openWindow } = await openHall();
  addWindows();
  const emptyFrames: boolean[] = [];
  const stop = engine.onFrameEnd(() => {
    const isSeen = ViewManager.windows.some(({ root }) => root?.opacity);
    emptyFrames.push(scene.fightCamera.mask === 0 && !isSeen && !screenReveal.isDisplayFrozen);
  });
  await openWindow("curtain_window");
  stop();
  expect(emptyFrames).not.toContain(true);
});

it("closes all windows except those to be kept, and shows the battle again", async () => {
  const { scene, openWindow, play } = await openHall();
  addWindows();
  await openWindow("curtain_window");
  await openWindow("note_window");
  SystemInfo.enableDestroyAllWindows = false;
  Notifier.trigger(GameEventType.DESTROY_ALL_WINDOWS);
  expect(scene.windowRoot.children).toHaveLength(2);
  SystemInfo.enableDestroyAllWindows = true;
  Notifier.trigger(GameEventType.DESTROY_ALL_WINDOWS, ["note_window"]);
  await play(0.1);
  expect(scene.windowRoot.children.map(({ name }) => name)).toEqual(["note_window"]);
  expect(ViewManager.windows.map(({ className }) => className)).toEqual(["note_window"]);
  expect(scene.fightCamera.mask).toBe(FIGHT);
});

it("the plus button of the diamonds opens the shop only on the main line, and not while a page is open", async () => {
  const { tapPath } = await openHall();
  const jumps = recordEvents(GameEventType.HALL_SELECT_VIEW);
  const player = GameDataPlayer.getGamePlayer() as { _cur_fight_id?: number };
  const plus = "node_item.node_item_layout.node_item_diamond.btn";
  player._cur_fight_id = 2;
  await tapPath(plus);
  player._cur_fight_id = 1;
  Notifier.trigger(GameEventType.HALL_BOTTOM_CHANGE, 1);
  await tapPath(plus);
  expect(jumps).toEqual([]);
  Notifier.trigger(GameEventType.HALL_BOTTOM_CHANGE, -1);
  await tapPath(plus);
  expect(jumps).toEqual([[4, { checkIndex: true, jumpData: { pages: 1 } }]]);
});

it("the currencies take no taps while the camp hides them", async () => {
  const { tapPath } = await openHall();
  const showDetails = vi.spyOn(GameDataManager, "clickItemIntroduce").mockReturnValue();
  for (const tab of [Const.BOTTOM_TOGGLE.TERRITORY_MINE, Const.BOTTOM_TOGGLE.SHOP]) {
    Notifier.trigger(GameEventType.HALL_BOTTOM_CHANGE, tab);
    await tapPath("node_item.node_item_layout.node_item_coin");
    expect(showDetails).toHaveBeenCalledTimes(tab === Const.BOTTOM_TOGGLE.SHOP ? 1 : 0);
  }
});

it("lets coins from the battle fly to their counter, two by default", async () => {
  const { find, play } = await openHall();
  const flights = recordEvents(GameEventType.FlyItem);
  Notifier.trigger(FightEventType.FLY_COIN, { pos: { x: 5, y: 6 } });
  Notifier.trigger(FightEventType.FLY_COIN, { num: 3, pos: { x: 5, y: 6 } });
  expect(flights).toMatchObject([[{ itemId: COIN_ID, itemNum: 2 }], [{ itemId: COIN_ID, itemNum: 3 }]]);
  const counter = find("node_item.node_item_layout.node_item_coin.spr_item");
  expect(FlyAnimCtr.targetPosMap[COIN_ID]).toEqual(counter.worldPosition);
  await play(0.2);
  expect(find("fly_anim").children.length).toBeGreaterThan(0);
});

it("leads from the dungeons back to the quest, but not from a page that the player has opened", async () => {
  vi.spyOn(SystemLock, "isUnlock").mockReturnValue(true);
  const { tapPath, scene } = await openHall({ task: 51010001 });
  vi.spyOn(GuideManager, "start").mockReturnValue(undefined);
  const getTarget = () => GuideTargetHandler.getTarget({ type: "main_task" });
  await tapPath("node_bottom.toggleContainer.toggle_dungeon");
  expect(getTarget()).toBe(scene.bottomBar.getOpenTab());
  await tapPath("node_bottom.toggleContainer.toggle_pub");
  expect(getTarget()).toBe(scene.mainView?.getQuestButton());
});

it("shows the last tapped tab's page, and none after a second tap, whichever loads first", async () => {
  vi.spyOn(SystemLock, "isUnlock").mockReturnValue(true);
  const { tapPath, play, scene } = await openHall();
  // Disable the guide, because a lesson would cover the tabs.
  vi.spyOn(GuideManager, "start").mockReturnValue(undefined);
  const load = AssetsLoader.loadPrefab.bind(AssetsLoader);
  const delayedLoads: (() => void)[] = [];
  vi.spyOn(AssetsLoader, "loadPrefab").mockImplementation((request, done) => {
    const go = () => load(request, done);
    if (typeof request === "object" && request.res.endsWith("/shop_view")) delayedLoads.push(go);
    else go();
  });
  await tapPath("node_bottom.toggleContainer.toggle_pub");
  await tapPath("node_bottom.toggleContainer.toggle_personal");
  for (const go of delayedLoads) go();
  await play(1);
  expect(scene.bottomBar.getSelectView()).toBe("personal_view");
  expect(delayedLoads.length).toBe(1);
  const getOpenPages = () => GameViewFactory.getAllViews(true).map((page) => page.className);
  expect(getOpenPages()).toEqual(["personal_view"]);
  for (const _ of [1, 2]) await tapPath("node_bottom.toggleContainer.toggle_pub");
  await play(1);
  expect(scene.bottomBar.getSelectView()).toBe("");
  expect(getOpenPages()).toEqual([]);
});
