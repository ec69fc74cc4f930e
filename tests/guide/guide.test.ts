import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { screenReveal } from "#engine/screen_reveal";
import "#engine/widgets/all";
import { game } from "#engine/game";
import { Node, NodeEvent } from "#engine/node";
import { pendingLoads } from "#engine/pending_loads";
import { instantiate } from "#engine/prefab";
import { scheduler } from "#engine/scheduler";
import { type TouchEvent, touches, WheelEvent } from "#engine/touch";
import { LONG_VISIBLE } from "#engine/visibility";
import { Button } from "#engine/widgets/button";
import "#scripts/client_core/main";
import blockPrefab from "#prefab/guide/guide_block_input_view";
import guidePrefab from "#prefab/guide/guide_view";
import { Notifier } from "#scripts/client_core/events/notifier";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { type GuideRow, GuideUpgradeProp } from "#scripts/commons/guide/guide_def";
import { GameDataPopWinds } from "#scripts/commons/hall/gamedata_pop_winds";
import { FightManager } from "#scripts/fight/fight_manager";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataGuide } from "#scripts/game_data/gamedata_guide";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GuideCondHandler } from "#scripts/guide/guide_cond_handler";
import "#scripts/gear/gamedata_skill";
import "#scripts/guide/main";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { holdPopups } from "#scripts/global/windows/popup_queue";
import { GuideManager } from "#scripts/guide/guide_manager";
import type { GuideView } from "#scripts/guide/guide_view";
import { openEmptyScene } from "../client_core/test_scene";
import { player, publishTables, resetPlayer, tables } from "../game_data/feature_managers";

const prefabs = { guide_view: guidePrefab, guide_block_input_view: blockPrefab };
const added = vi.spyOn(UIUtils, "addView").mockImplementation((name, parent, _params, done) => {
  const node = instantiate(prefabs[name as keyof typeof prefabs]);
  parent.addChild(node);
  UIUtils.addScriptComponent(node, name);
  done?.(node);
});
const paused = vi.spyOn(FightManager, "pause").mockReturnValue(undefined);
const resumed = vi.spyOn(FightManager, "resume").mockReturnValue(undefined);
const reported = vi.spyOn(GameDataGuide, "reqSyncGuide").mockReturnValue(undefined);

const step = (row: Partial<GuideRow>): GuideRow => ({
  ID: 1,
  server_guide_id: 0,
  style: 1,
  force: 1,
  target: { type: "thing" },
  startConds: [],
  finishConds: { type: "click_guide" as never },
  autoFinishConds: [],
  ...row,
});

let canvas: Node;
let buttonNode: Node;
const clicked = vi.fn();

/** Runs half a second of game time. After that, taps can close a text that has just appeared. */
const passReadingTime = () => {
  for (let frame = 0; frame < 5; frame++) game.step(0.1);
};

function startGuide(...rows: Partial<GuideRow>[]) {
  publishTables({ ...tables, GuideConfigData: rows.map(step) as never });
  Object.assign(GameDataGuide, { isLoggedIn: true, serverGuideId: 0, autoFinishedId: 0 });
  (GameDataGuide as unknown as { planSteps(): void }).planSteps();
  GuideManager.tryGuide();
  passReadingTime();
}

const advanceTime = (seconds: number) => {
  for (let i = 0; i < seconds * 10; i++) scheduler.step(0.1);
};

beforeEach(() => {
  resetPlayer();
  canvas = openEmptyScene().window.parent as Node;
  canvas.destroyAllChildren();
  for (const name of ["main", "guide_main", "view", "window", "guide_force"]) {
    const root = canvas.addChild(new Node(name));
    root.setSize(720, 1280);
  }
  buttonNode = (canvas.getChildByName("main") as Node).addChild(new Node("thing"));
  buttonNode.setSize(100, 100);
  buttonNode.addComponent(Button);
  buttonNode.on("click", clicked);
  GuideManager.retries.clear();
  GuideManager.registerTargetHandler("thing", () => buttonNode, {});
  vi.clearAllMocks();
});

afterEach(() => {
  GuideManager.clear();
  GuideManager.view = undefined;
  scheduler.unscheduleAll(GuideManager);
});

it("points at a button, and continues when it is tapped", () => {
  startGuide({ server_guide_id: 2 }, { ID: 2, style: 2, target: {} });
  expect(GuideManager.current?.id).toBe(1);
  expect(GuideManager.isForceGuiding()).toBe(true);
  expect(GuideManager.view?.maskStyle.handNode.active).toBe(true);
  // Nothing outside the highlighted area can be touched.
  const other = canvas.getChildByName("main")?.addChild(new Node("other")) as Node;
  other.setPosition(0, 300);
  other.setSize(100, 100);
  const stray = vi.fn();
  other.on(NodeEvent.touchStart, stray);
  touches.tap(other);
  expect(stray).not.toHaveBeenCalled();

  touches.tap(buttonNode);
  advanceTime(0.1);
  expect(clicked).toHaveBeenCalledOnce();
  expect(reported).toHaveBeenCalledOnce();
  expect(GuideManager.current?.id).toBe(2);
  // A second tap is still meant for the button, because nobody can have read the text yet.
  touches.tap(other);
  expect(GuideManager.current?.id).toBe(2);
  passReadingTime();
  touches.tap(other);
  expect(GuideManager.current).toBeUndefined();
});

it("continues with the tap on a button that costs something, even after a tap that missed it", () => {
  (buttonNode.getComponent(Button) as Button).pays = true;
  startGuide({}, { ID: 2, style: 2, target: {} });
  // The player has seen the button for a while.
  buttonNode.activeChange = LONG_VISIBLE;
  const tapAt = (x: number) => {
    touches.start(1, x, 0);
    touches.end(1, x, 0);
    advanceTime(0.1);
    return [clicked.mock.calls.length, GuideManager.current?.id];
  };
  expect(tapAt(70)).toEqual([0, 1]);
  expect(tapAt(40)).toEqual([1, 2]);
});

it("becomes visible together with the window that it points into", () => {
  const isHidingScreen = vi.spyOn(screenReveal, "isHidingScreen", "get").mockReturnValue(true);
  startGuide({});
  advanceTime(0.1);
  expect(GuideManager.view?.winNode.opacity).toBe(0);
  isHidingScreen.mockRestore();
  advanceTime(0.1);
  expect(GuideManager.view?.winNode.opacity).toBe(255);
});

it("ignores the hall if it is only visible while a fight's page is loading", () => {
  let isHall = false;
  GuideManager.registerCondHandler("hall", () => isHall, {});
  startGuide({ startConds: [[{ type: "hall" }]] });
  const coversAll = vi.spyOn(screenReveal, "isDisplayFrozen", "get").mockReturnValue(true);
  isHall = true;
  GuideManager.onViewHidden();
  isHall = false;
  coversAll.mockRestore();
  advanceTime(2);
  expect(GuideManager.current).toBeUndefined();
  isHall = true;
  GuideManager.onViewHidden();
  expect(GuideManager.current?.id).toBe(1);
});

it("keeps waiting if its target only moves below a touch that has already begun", () => {
  startGuide({});
  touches.start(1, 200, 0);
  buttonNode.setPosition(200, 0);
  touches.end(1, 200, 0);
  advanceTime(0.1);
  expect(clicked).toHaveBeenCalledTimes(0);
  expect(GuideManager.current?.id).toBe(1);
});

it.each([0, 2])(
  "continues after the running step if a login has rebuilt the list after step %i",
  (reached) => {
    startGuide({}, { ID: 2 }, { ID: 3 });
    GuideManager.finishGuide();
    expect(GuideManager.current?.id).toBe(2);
    Object.assign(GameDataGuide, { serverGuideId: reached });
    GameDataGuide.planSteps();
    GuideManager.finishGuide();
    expect(GuideManager.current?.id).toBe(3);
  },
);

it("leads back to the window in which a lesson continues, if a second tap has closed it", () => {
  const inWindow = [[{ type: "focus_window", name: "own_window" }]];
  const hint = { ID: -1, force: 0 };
  startGuide(hint, {}, { ID: 2, startConds: inWindow }, { ID: 3, server_guide_id: 3, startConds: inWindow });
  const visit = () => {
    touches.tap(buttonNode);
    advanceTime(0.1);
  };
  const close = () => {
    GuideManager.onViewHidden({ className: "own_window" });
    advanceTime(1.2);
    return GuideManager.current?.id;
  };
  visit();
  expect(GuideManager.current).toBeUndefined();
  expect(close()).toBe(1);
  visit();
  GuideManager.tryGuide(hint.ID);
  expect(close()).toBe(hint.ID);
  GuideManager.finishGuide();
  expect(GuideManager.current?.id).toBe(1);
  visit();
  // Once the server has stored the lesson as done, the guide doesn't lead back, because the remaining steps
  // would be lost.
  Object.assign(GameDataGuide, { serverGuideId: 3 });
  expect(close()).toBeUndefined();
  expect(GameDataGuide.getNextGuideId()).toBe(2);
});

it.each([
  { place: "the middle", x: 0, y: 0, turned: [1, 1] },
  { place: "the lower edge", x: 0, y: -600, turned: [1, -1] },
  { place: "the right edge", x: 320, y: 0, turned: [-1, 1] },
])(
  "keeps the pointer and the highlighted area on the screen when it points at $place",
  ({ x, y, turned }) => {
    buttonNode.setPosition(x, y);
    startGuide({});
    const { handNode, lightNode } = (GuideManager.view as GuideView).maskStyle;
    expect([handNode.scaleX, handNode.scaleY]).toEqual(turned);
    const light = lightNode.worldBox;
    expect(light.x + light.width).toBeLessThanOrEqual(360);
    expect(light.y).toBeGreaterThanOrEqual(-640);
  },
);

it("doesn't pass taps on a dialog to the hidden button below it", () => {
  startGuide({ style: 2, target: {} });
  touches.tap(buttonNode);
  expect(GuideManager.current).toBeUndefined();
  expect(clicked).toHaveBeenCalledTimes(0);
  touches.tap(buttonNode);
  expect(clicked).toHaveBeenCalledOnce();
});

it("doesn't close a text that appears just as the player taps something else", () => {
  startGuide({ style: 2, target: {} });
  GuideManager.clear();
  passReadingTime();
  GuideManager.tryGuide();
  touches.tap(buttonNode);
  expect(GuideManager.current?.id).toBe(1);
  passReadingTime();
  touches.tap(buttonNode);
  expect(GuideManager.current).toBeUndefined();
  expect(clicked).toHaveBeenCalledTimes(0);
});

it.each([
  { what: "text within a lesson", step: { style: 2, target: {} }, tap: true, goesOn: true },
  { what: "its last text", step: { style: 2, target: {}, server_guide_id: 1 }, tap: true, goesOn: false },
  {
    what: "a step that opens its page",
    step: { style: 5, force: 0, target: {}, finishConds: [] },
    goesOn: true,
  },
  { what: "a hint", step: { force: 0 }, tap: true, goesOn: false },
])("delays offers after $what: $goesOn", ({ step, tap, goesOn }) => {
  holdPopups("lesson", 0);
  startGuide(step, { ID: 2, startConds: [[{ type: "focus_view", name: "page" }]] });
  if (tap) touches.tap(buttonNode);
  advanceTime(0.1);
  expect(GuideManager.current).toBeUndefined();
  expect(GuideManager.isTeaching()).toEqual(goesOn);
  holdPopups("lesson", 0);
});

it("delays offers while it points at something, and continues only after the offer", () => {
  const offered = vi.fn(() => GuideManager.current?.id);
  startGuide({ force: 0 }, { ID: 2, force: 0 });
  GameDataPopWinds.queueOffer(offered);
  advanceTime(1);
  expect(GuideManager.current?.id).toBe(1);
  expect(offered).toHaveBeenCalledTimes(0);
  touches.tap(buttonNode);
  advanceTime(2);
  expect(offered).toHaveReturnedWith(undefined);
  expect(GuideManager.current?.id).toBe(2);
});

it("describes a window only when it is visible", () => {
  const opening = vi.spyOn(ViewFactory, "isMoving", "get").mockReturnValue(true);
  startGuide({ style: 2, target: {} });
  expect(GuideManager.current).toBeUndefined();
  opening.mockRestore();
  advanceTime(1.2);
  expect(GuideManager.current?.id).toBe(1);
});

describe("a window over a forced step", () => {
  const open = (name: string) => canvas.getChildByName("window")?.addChild(new Node(name)) as Node;
  const tryGuide = () => GuideManager.tryGuide();
  const steps = { target: { style: 1 }, dialog: { style: 2, target: {} } };

  it.each([
    { what: "target", over: "idle_reward_window", stays: false },
    { what: "target", over: "msg_box_tip", stays: true },
    { what: "dialog", over: "idle_reward_window", stays: true },
    // A dialog about a lost connection. Nothing continues without the player's answer.
    { what: "dialog", over: "msg_box_window", stays: false },
  ] as const)("$over over a $what: the step stays ($stays), and returns later", ({ what, over, stays }) => {
    startGuide(steps[what]);
    const window = open(over);
    tryGuide();
    tryGuide();
    expect(GuideManager.current !== undefined).toBe(stays);
    window.destroy();
    tryGuide();
    expect(GuideManager.current?.id).toBe(1);
  });

  it("doesn't interrupt the step if the target is in it", () => {
    open("below");
    open("own").addChild(buttonNode);
    startGuide(steps.target);
    tryGuide();
    expect(GuideManager.current?.id).toBe(1);
  });
});

it("points at the upgrades until the quest has counted them, because taps may get lost", () => {
  const quest = { ID: 5, typeId: "strengthen_base_attr_level", argument_1: "HpProp" };
  const state = vi.spyOn(GameDataTask, "getMainTaskState").mockReturnValue(2);
  GuideManager.registerTargetHandler("upgrade_prop", () => buttonNode, {});
  startGuide({
    force: 0,
    style: 3,
    target: { type: "upgrade_prop", prop: "HpProp" },
    finishConds: { type: "click_upgrade_prop" as never, count: 1 },
    autoFinishConds: [{ type: "main_task", id: 5, state: 3 }],
  });
  vi.spyOn(ConfigLoad.TaskConfigData, "getOne").mockReturnValue(quest as never);
  GuideManager.sendFinishEvent("click_upgrade_prop");
  expect(GuideManager.current?.id).toBe(1);
  state.mockReturnValue(3);
  GuideManager.tryGuide();
  expect(GuideManager.current).toBeUndefined();
  vi.mocked(ConfigLoad.TaskConfigData.getOne).mockRestore();
});

it("keeps its target when the page around it is rebuilt", () => {
  startGuide({});
  buttonNode.destroy();
  buttonNode = canvas.getChildByName("main")?.addChild(new Node("thing")) as Node;
  passReadingTime();
  touches.tap(buttonNode);
  passReadingTime();
  expect(GuideManager.current).toBeUndefined();
  expect(GameDataGuide.getNextGuideId()).toBe(0);
});

it("completes a step by a tap that hides the target, even if the guide is redrawn at the same time", () => {
  startGuide({ server_guide_id: 1 });
  buttonNode.on("click", () => Object.assign(buttonNode, { active: false }));
  touches.tap(buttonNode);
  GuideManager.view?.updateGuide();
  advanceTime(0.1);
  expect(GuideManager.current).toBeUndefined();
  expect(reported).toHaveBeenCalledTimes(1);
});

it("waits for a tap that the button accepts as deliberate", () => {
  const button = buttonNode.getComponent(Button) as Button;
  buttonNode.on("click", () => Object.assign(button, { actionKey: "the next one" }));
  startGuide({}, { ID: 2 });
  touches.tap(buttonNode);
  advanceTime(0.1);
  expect(GuideManager.current?.id).toBe(2);
  expect(clicked).toHaveBeenCalledTimes(1);
  touches.tap(buttonNode);
  advanceTime(0.1);
  expect(GuideManager.current?.id).toBe(2);
  expect(clicked).toHaveBeenCalledTimes(1);
});

it("runs the actions at the start and at the end of a step, even if it is canceled", () => {
  const fight = { startActions: [{ type: "pause_fight" }], finishActions: [{ type: "resume_fight" }] };
  startGuide(fight);
  expect([paused, resumed].map((call) => call.mock.calls.length)).toEqual([1, 0]);
  buttonNode.active = false;
  advanceTime(1.2);
  expect(GuideManager.current).toBeUndefined();
  expect(resumed).toHaveBeenCalledOnce();
});

it("cancels a step if its view doesn't load, and shows it the next time", () => {
  const fight = { startActions: [{ type: "pause_fight" }], finishActions: [{ type: "resume_fight" }] };
  added.mockImplementationOnce((_name, _parent, _params, _done, failed) => failed?.());
  startGuide(fight);
  expect(GuideManager.isForceGuiding()).toBe(false);
  expect(resumed).toHaveBeenCalledTimes(1);
  GuideManager.tryGuide();
  expect(GuideManager.isForceGuiding()).toBe(true);
  expect(GuideManager.view?.node.active).toBe(true);
});

it("points at the next step if the player has gone there while the view was loading", () => {
  canvas.getChildByName("main")?.addChild(new Node("hall_main_view"));
  const isThere = { type: "focus_view", name: "shop_view" };
  let arrive = () => {};
  const load = added.getMockImplementation() as typeof UIUtils.addView;
  added.mockImplementationOnce((...request) => {
    arrive = () => load(...request);
  });
  startGuide(
    { startConds: [[{ type: "focus_hall_main_view" }]], autoFinishConds: [isThere] },
    { ID: 2, startConds: [[isThere]] },
  );
  canvas.getChildByName("view")?.addChild(new Node("shop_view"));
  arrive();
  expect(GuideManager.current?.id).toBe(2);
});

it("skips completed steps, and waits for those whose conditions aren't met", () => {
  const state = vi.spyOn(GameDataTask, "getMainTaskState").mockReturnValue(2);
  const createTaskCondition = (value: number) => ({ type: "main_task", id: 5, state: value });
  startGuide(
    { autoFinishConds: [createTaskCondition(3), createTaskCondition(2)] },
    { ID: 2, startConds: [[createTaskCondition(3)], createTaskCondition(4)] },
  );
  expect(GuideManager.current).toBeUndefined();
  expect(GameDataGuide.getNextGuideId()).toBe(2);
  state.mockReturnValue(3);
  Notifier.trigger(GameEventType.GUIDE_TRY_START);
  expect(GuideManager.current).toBeUndefined();
  startGuide({ startConds: [[createTaskCondition(2), createTaskCondition(3)]] });
  expect(GuideManager.current?.id).toBe(1);
});

it("never blocks the player while a target is missing", () => {
  buttonNode.active = false;
  startGuide({});
  const isBlocked = () => GuideManager.blockView?.blocker.activeInHierarchy ?? false;
  for (let i = 0; i < 5; i++) advanceTime(1);
  expect(GuideManager.current).toBeUndefined();
  expect(isBlocked()).toBe(false);
  buttonNode.active = true;
  GuideManager.tryGuide();
  expect(GuideManager.current?.id).toBe(1);
});

it("waits for a target that is still loading, and leads again to a window that failed to load", () => {
  buttonNode.active = false;
  const part = {};
  pendingLoads.add(part);
  startGuide({ ID: 1 }, { ID: 2, startConds: [[{ type: "focus_window", name: "late_window" }]] });
  advanceTime(12);
  buttonNode.active = true;
  advanceTime(1);
  pendingLoads.remove(part);
  expect(GuideManager.current?.id).toBe(1);
  GuideManager.finishGuide();
  expect(GuideManager.current).toBeUndefined();
  GuideManager.onLoadFailed();
  expect(GuideManager.current?.id).toBe(1);
});

it("ends a step after the required number of events, or after a second", () => {
  startGuide({ force: 0, finishConds: [{ type: "click_upgrade_prop" as never, count: 2 }] });
  expect(GuideManager.isGuiding()).toBe(false);
  expect(GuideManager.view?.node.parent?.name).toBe("guide_main");
  GuideManager.sendFinishEvent("click_upgrade_prop");
  expect(GuideManager.current).toBeDefined();
  GuideManager.sendFinishEvent("click_upgrade_prop");
  expect(GuideManager.current).toBeUndefined();
  startGuide({ style: 4, finishConds: [{ type: "time_tick" as never }] });
  advanceTime(1.2);
  expect(GuideManager.current).toBeUndefined();
});

it("shows where to swipe until the row is visible, even while the list glides or a wheel scrolls it", () => {
  let found: Node | GuideUpgradeProp | undefined = GuideUpgradeProp.ScrollDown;
  const findTarget = vi.fn(() => found);
  GuideManager.registerTargetHandler("row", findTarget, {});
  startGuide({ force: 0, style: 3, target: { type: "row" } });
  const style = (GuideManager.view as GuideView).upgradePropStyle;
  const readPointers = () => [
    style.scrollNode.active && Math.round(style.scrollNode.y),
    style.handNode.active,
  ];
  const glide = (seconds: number) => {
    for (let i = 0; i < seconds * 10; i++) game.step(0.1);
  };
  expect(readPointers()).toEqual([-325, false]);
  Notifier.trigger(GameEventType.GUIDE_TOUCH_MOVE, {} as TouchEvent);
  expect(readPointers()).toEqual([-325, false]);
  found = GuideUpgradeProp.ScrollUp;
  Notifier.trigger(GameEventType.GUIDE_TOUCH_MOVE, {} as TouchEvent);
  expect(readPointers()).toEqual([-450, false]);

  glide(4);
  findTarget.mockClear();
  Notifier.trigger(GameEventType.GUIDE_TOUCH_CANCEL, {} as TouchEvent);
  glide(5);
  expect(findTarget).toHaveBeenCalledTimes(31);
  found = buttonNode;
  const wheelEvent = new WheelEvent(0, -100);
  GuideManager.view?.clickNode.emit(NodeEvent.wheel, wheelEvent);
  glide(0.2);
  expect([wheelEvent.isPassedOn, ...readPointers(), style.topNode.active]).toEqual([
    true,
    false,
    true,
    false,
  ]);
  found = undefined;
  glide(0.2);
  expect(GuideManager.current).toBeUndefined();
});

it.each([
  { what: "a dialog", style: 2, common: 1, start: 0, ends: NodeEvent.touchEnd },
  { what: "a dialog, within its own area", style: 2, common: 0, start: 0, ends: NodeEvent.touchEnd },
  { what: "a dialog, immediately", style: 2, common: 0, start: 1, ends: NodeEvent.touchStart },
  { what: "a target with text", style: 1, common: 1, start: 0, ends: undefined },
])("$what ends with this event: $ends", ({ style, common, start, ends }) => {
  Object.assign(SystemInfo, { guideDialogCommonClick: common, guideDialogStart: start });
  const target = style === 1 ? { type: "thing" } : {};
  startGuide({
    style,
    target,
    desc: "i18n_10433",
    finishConds: [{ type: "click_guide" as never, count: 9 }],
  });
  const sendFinishEvent = vi.spyOn(GuideManager, "sendFinishEvent");
  const { clickNode, dialogClickNode, dialogNode } = GuideManager.view as GuideView;
  expect(dialogNode.active).toBe(true);
  const event = { pass() {}, touch: { startX: 0, startY: -9999, x: 0, y: -9999 } };
  const finishingPhases = [NodeEvent.touchStart, NodeEvent.touchEnd].filter((phase) => {
    for (const node of [dialogClickNode, clickNode]) node.emit(phase, event);
    return sendFinishEvent.mock.calls.splice(0).length > 0;
  });
  expect(finishingPhases).toEqual(ends ? [ends] : []);
  sendFinishEvent.mockRestore();
  Object.assign(SystemInfo, { guideDialogCommonClick: 1, guideDialogStart: 0 });
});

describe("a condition", () => {
  it.each([
    ["field_state", { id: 5 }, true],
    ["field_state", { id: 6 }, false],
    ["create_time", { operator: ">=", value: 100 }, true],
    ["create_time", { operator: "<", value: 100 }, false],
    ["create_time", { operator: "~", value: 100 }, false],
    ["check_system_info", { key: "noSuchSetting", value: false }, false],
    ["check_system_info", { key: "guideDialogStart", value: false }, true],
    ["has_skill", {}, false],
    ["constructor", {}, false],
    ["focus_hall_main_view", {}, true],
  ])("%s %o is %s", (type, values, expected) => {
    vi.spyOn(GameDataPlayer, "getGamePlayer").mockReturnValue(player);
    player.MaxProgress = 6;
    player.timeManger.CreateTime = 100;
    SystemInfo.guideDialogStart = 0;
    canvas.getChildByName("main")?.addChild(new Node("hall_main_view"));
    canvas.getChildByName("window")?.addChild(new Node("msg_box_tip"));
    expect(GuideCondHandler.check(type, { type, ...values })).toBe(expected);
  });

  it("can be provided by a screen, which then takes precedence", () => {
    GuideCondHandler.registerCondHandler("has_skill", ({ index }) => index === 3);
    expect([2, 3].map((index) => GuideCondHandler.check("has_skill", { type: "", index }))).toEqual([
      false,
      true,
    ]);
  });
});
