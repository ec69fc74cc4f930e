import { beforeEach, expect, it, vi } from "vitest";
import { game as engine } from "#engine/game";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { Skeleton } from "#engine/widgets/skeleton";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus, getFeature } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GameEntity } from "#scripts/entity/game_entity";
import { FightEventType } from "#scripts/fight/fight_events";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { queuePopup } from "#scripts/global/windows/popup_queue";
import { GameDataWelfares } from "#scripts/offers/welfare/gamedata_welfares";
import { AppConst } from "#scripts/protocol/app_const";
import { openGame } from "../support/open_game";
import { type OpenHall, openHall, recordEvents } from "./open_hall";

const MAIN_LINE = { Type: 1 } as never;
const BOSS = { Type: 1, BossFieldID: -1 } as never;
const WORLD_BOSS = { Type: 15 } as never;
const LINEUP_IDS = [19010001, 19010002, 19010003];

let hall: OpenHall;
let slots: number;
const lineups = { getSlotCount: () => slots, getLineByType: () => LINEUP_IDS, showSelectWindow: vi.fn() };
const getNode = (path: string) => hall.find(`main.hall_main_view.${path}`);

/** Opens the hall with this many slots in the line-up. */
async function open(slotCount = 1) {
  slots = slotCount;
  await openGame();
  const { getModule } = bus;
  vi.spyOn(bus, "getModule").mockImplementation(function (this: typeof bus, name, ...rest) {
    return String(name) === "gamedata_lineup" ? (lineups as never) : getModule.call(this, name, ...rest);
  });
  hall = await openHall({ task: 51010001 });
}

beforeEach(() => void lineups.showSelectWindow.mockClear());

it("shows only a few buttons to a new player", async () => {
  await open();
  const getShownNames = (name: string) =>
    getNode(name)
      .children.filter(({ active }) => active)
      .map((button) => button.name);
  const buttons = ["left", "right", "right2", "top", "top.:wid"].flatMap(getShownNames);
  expect(buttons).toEqual([":wid", "idle_reward", "auto_blessing"]);
  expect(getNode("top.:wid").x - getNode("top.:wid").width / 2).toBe(50 - 360);
  expect(getNode("bottom.hero_layout").children.map(({ active }) => active)).toEqual([false]);
});

it("reports where the game was opened from until the server has recorded it", async () => {
  await open();
  const enter = () => {
    getFeature("gamedata_report_scene").init();
    getFeature("gamedata_report_scene").onEnterHallMainView();
    return hall.takeRequests("PersistClientSet");
  };
  expect(enter()).toEqual([]);
  vi.spyOn(core.Device, "getLaunchOptionsSync").mockReturnValue({ scene: 1023 });
  expect(enter()).toMatchObject([{ type: 3003, strData: "1023" }]);
  const storedSettings = Object.assign(new GameEntity.PersistItem(), { CurrString: "1023" });
  hall.record.PersistDataManager.add(3003, storedSettings);
  await hall.sync();
  expect(enter()).toEqual([]);
});

it("shows the gloops that fight in turn, and which of them have died", async () => {
  await open(3);
  const field = {
    _fight_controller: { _unit: { _unit_sid: LINEUP_IDS[1] } },
    getCurrSubstitute: () => [LINEUP_IDS[2]],
  };
  vi.spyOn(GameDataPlayer, "getCurrFightField").mockReturnValue(field);
  const getItems = () => getNode("bottom.hero_layout").children;
  const getFallenStates = () => getItems().map((item: Node) => item.getChildByName("x")?.active);
  Notifier.trigger(FightEventType.BEGIN, MAIN_LINE, 1000);
  expect(getItems().map(({ name }) => Number(name))).toEqual(LINEUP_IDS);
  expect(getFallenStates()).toEqual([true, false, false]);
  // In a replayed fight, the opponent (side 1) may have the same gloops.
  Notifier.trigger(FightEventType.ROLE_DEAD, LINEUP_IDS[2], 1);
  expect(getFallenStates()).toEqual([true, false, false]);
  Notifier.trigger(FightEventType.ROLE_DEAD, LINEUP_IDS[2], 0);
  expect(getFallenStates()).toEqual([true, false, true]);
  expect(getNode("bottom.layout").x).toBe(210);
  await hall.tapPath(`main.hall_main_view.bottom.hero_layout.${LINEUP_IDS[2]}`);
  expect(lineups.showSelectWindow).toHaveBeenCalledOnce();
});

it("keeps the fighting power centered next to two gloops, and adds no slots if only one gloop may fight", async () => {
  await open(2);
  Notifier.trigger(GameEventType.UPDATE_MAX_PROGRESS);
  expect(getNode("bottom.hero_layout").children.length).toBe(2);
  expect(getNode("bottom.layout").x).toBe(0);
  SystemInfo.openMainLineMultRole = 0;
  slots = 4;
  Notifier.trigger(GameEventType.UPDATE_MAX_PROGRESS);
  expect(getNode("bottom.hero_layout").children).toHaveLength(2);
});

it("hides the buttons of other features during fights outside the main line", async () => {
  await open();
  const tasks = recordEvents(GameEventType.TASK_MAIN_ACTIVE);
  const getScales = () => ["top", "left", "right", "right2", "main_task"].map((name) => getNode(name).scale);
  for (const isMainLine of [false, false]) Notifier.trigger(GameEventType.CHNAGE_LR_STATE, isMainLine);
  expect(getScales()).toEqual(Array(5).fill(0));
  expect(tasks).toEqual([[false]]);
  Notifier.trigger(GameEventType.CHNAGE_LR_STATE, true);
  expect(getScales()).toEqual(Array(5).fill(1));
  expect(tasks).toEqual([[false], [true]]);
  Notifier.trigger(FightEventType.BEGIN, WORLD_BOSS, 1000);
  expect(getNode("bottom").active).toBe(false);
  SystemInfo.openMainLineMultRole = 0;
  Notifier.trigger(FightEventType.BEGIN, MAIN_LINE, 1000);
  expect(getNode("bottom").active).toBe(true);
});

it("opens the row of offers when nobody has touched the screen for a moment, and leaves it open", async () => {
  await open();
  const { y: before } = getNode("main_task");
  const canShowOffer = vi.spyOn(GameDataWelfares, "canShowEntrance");
  const showOffer = (isVisible: boolean) => {
    canShowOffer.mockReturnValue(isVisible);
    Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
  };
  const touches = getFeature("power_saving_control");
  const getStateAfter = async (seconds: number) => {
    await hall.play(seconds);
    return [getNode("left").scale, before - getNode("main_task").y];
  };
  touches.updateTouchTime();
  showOffer(true);
  expect(await getStateAfter(0.3)).toEqual([0, 0]);
  expect(await getStateAfter(2)).toEqual([1, 108]);
  showOffer(false);
  expect(await getStateAfter(0.3)).toEqual([1, 108]);
});

it("starts the popups a second after it has opened", async () => {
  const starts = recordEvents(GameEventType.POP_WINDOW_START);
  await open();
  SystemInfo.popWnds = 1;
  expect(starts).toEqual([]);
  await hall.play(1);
  expect(starts).toHaveLength(1);
});

it("delays offers after a victory over a boss until an ordinary stage of the main line begins", async () => {
  await open();
  Object.assign(SystemInfo, { popWnds: 0, guideOpen: 0 });
  getFeature("GuideManager").clear();
  const offer = vi.fn();
  Notifier.trigger(FightEventType.END, AppConst.EndReason.Win, BOSS);
  queuePopup("offer", offer);
  for (const stage of [BOSS, MAIN_LINE]) {
    await hall.play(1);
    expect(offer).not.toHaveBeenCalled();
    Notifier.trigger(FightEventType.BEGIN, stage, 1000);
  }
  await hall.play(1);
  expect(offer).toHaveBeenCalledOnce();
});

it("blocks the upgrades while a page is open", async () => {
  await open();
  const page = { isValid: true } as never;
  const getState = async () => {
    await hall.play(0.1);
    return [getNode("bottom.upgrade").opacity, getNode("bottom.upgrade.block").active];
  };
  Notifier.trigger(GameEventType.VIEW_OPEN, page);
  Notifier.trigger(GameEventType.VIEW_OPEN, page);
  Notifier.trigger(GameEventType.VIEW_CLOSE, page);
  expect(await getState()).toEqual([0, true]);
  Notifier.trigger(GameEventType.VIEW_CLOSE, page);
  Notifier.trigger(GameEventType.VIEW_CLOSE, page);
  expect(await getState()).toEqual([255, false]);
});

it("announces a new fighting power for a moment, and updates it if the power changes again", async () => {
  await open();
  const getText = (window: { node: Node }, name: string) =>
    window.node.find(`panel.${name}:lab`)?.getComponent<Label>("Label")?.text;
  const powerWindow = await hall.openWindow("fp_change_window", { newFP: 126, changeFP: 12 });
  await hall.play(0.5);
  expect(getText(powerWindow, "power")).toBe("126");
  expect(getText(powerWindow, "change")).toBe("+12");
  await hall.openWindow("fp_change_window", { newFP: 120, changeFP: -6 });
  const arrows = ["gain", "loss"].map((name) => powerWindow.node.find(`panel.${name}`)?.active);
  expect(arrows).toEqual([false, true]);
  await hall.play(0.5);
  expect(getText(powerWindow, "power")).toBe("120");
  expect(getText(powerWindow, "change")).toBe("-6");
  expect(hall.scene.fightCamera.mask).not.toBe(0);
  await hall.play(1.5);
  expect(powerWindow.node.activeInHierarchy).toBe(false);
});

it("celebrates victories over bosses, and no others", async () => {
  await open();
  const victory = getNode("fighting.victory");
  const win = async (stage: never) => {
    Notifier.trigger(FightEventType.BEGIN, stage, 30_000);
    await hall.play(0.5);
    Notifier.trigger(FightEventType.END, AppConst.EndReason.Win, undefined);
    return victory.active && victory.getComponent(Skeleton)?.data?.path;
  };
  expect(await win(MAIN_LINE)).toBe(false);
  expect(await win(BOSS)).toBe("animation/celebration/burst");
  await hall.play(1.5);
  expect(victory.active).toBe(false);
});

it("leaves no gap above the scenery when a heavy hit shakes it", async () => {
  await open();
  const scenery = getNode("fighting.bg_view.hall_bg_view.stage");
  Notifier.trigger(FightEventType.Notice_startShark, 3);
  const heights: number[] = [];
  for (let frame = 0; frame < 8; frame++) {
    await hall.play(0.05);
    heights.push(scenery.y);
  }
  expect(Math.min(...heights)).toBe(0);
  expect(heights.some((height) => height > 5)).toBe(true);
});

it("stretches the sky on wide screens, so that only one sun is visible", async () => {
  await open();
  Notifier.trigger(FightEventType.Notice_setBgSkin, "seabed");
  await hall.play(0.5);
  const [sky] = getNode("fighting.bg_view.hall_bg_view.stage").children;
  const skyScales = [2494, 720].map((width) => {
    engine.resize(width, 1280);
    return sky.scale * 1440 >= width && sky.scale;
  });
  expect(skyScales).toEqual([2494 / 1440, 1]);
});

it("the camera follows the hero to the position where the last round ended", async () => {
  await open();
  const hero = { x: -180 } as Node;
  const positions: number[] = [];
  for (const fieldX of [0, 346, 615]) {
    hero.x = fieldX - 180;
    Notifier.trigger(FightEventType.BEGIN, { Type: AppConst.WestJourney } as never, 1000);
    Notifier.trigger(FightEventType.ADD_PLAYER, hero.x, 120, fieldX);
    positions.push(hero.x - (hall.scene.fightCamera.node.x as number));
  }
  expect(positions).toEqual([-180, -180, -180]);
});

it("the camera smoothly follows a hero who is pushed back", async () => {
  await open();
  const hero = { x: -180 } as Node;
  const getDistanceToCamera = () => hero.x - (hall.scene.fightCamera.node.x as number);
  Notifier.trigger(FightEventType.PLAYER_NODE, hero);
  Notifier.trigger(FightEventType.ADD_PLAYER, hero.x, 120);
  const beatBack = async (distance: number, seconds: number) => {
    hero.x -= distance;
    await hall.play(seconds);
    return getDistanceToCamera();
  };
  expect(await beatBack(30, 1)).toBe(-210);
  expect(await beatBack(200, 0.1)).toBeLessThan(-390);
  expect(await beatBack(0, 5)).toBeCloseTo(-220);
  Notifier.trigger(FightEventType.PLAYER_NODE, null);
});
