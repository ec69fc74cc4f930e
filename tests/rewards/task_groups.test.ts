import { beforeEach, expect, it, vi } from "vitest";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_SEC } from "#scripts/client_core/time/time_const";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { TaskPopupCell1 } from "#scripts/commons/rewards/task_popup_cell_1";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { holdPopupsDuring } from "#scripts/global/windows/popup_queue";
import type { RewardShowWindow } from "#scripts/global/windows/reward_show_window";
import { GuideManager } from "#scripts/guide/guide_manager";
import { taskPopupCtrl } from "#scripts/rewards/task_popup_ctrl";
import type { TaskShareWindow } from "#scripts/rewards/task_share_window";
import { ShTaskData } from "#scripts/ten_thousand_draw/sh_task_data";
import { type OpenHall, openHall } from "../hall/open_hall";

const SHARE_TASK_GROUP = 5;
const DRAW_TASK_GROUP = 7;
const SHARE_TASK_ID = 51005001;
const DRAW_10_TASK_ID = 51014001;
const DRAW_20_TASK_ID = 51014002;
const BADGE = "TenThousandDrawTask";

let hall: OpenHall;

function setTask(ID: number, count: number) {
  const task = Object.assign(new GameEntity.GameSimpleTask(), { ID, count });
  hall.record.GameSimpleTaskManager.remove(ID);
  hall.record.GameSimpleTaskManager.add(ID, task);
  return task;
}

beforeEach(async () => {
  hall = await openHall();
  vi.spyOn(GuideManager, "isTeaching").mockReturnValue(false);
  // Let the notices of the last test pass.
  await hall.waitUntil(() => !Reflect.get(taskPopupCtrl, "isBusy"));
  vi.spyOn(core.Frame, "canShare2SNS").mockReturnValue(true);
  // Keep the connection open, although nothing responds to the game's heartbeats.
  Object.assign(SystemInfo, { unLockAll: true, tickTimeOut: Number.POSITIVE_INFINITY });
});

it("updates the badge of an event's tasks", async () => {
  const tasks = new ShTaskData(DRAW_TASK_GROUP, 10, BADGE);
  tasks.init();
  const isLit = () => Boolean(RedDotSystem.getInstance().getRedDot(BADGE));
  setTask(DRAW_10_TASK_ID, 9);
  await hall.sync();
  expect(isLit()).toBe(false);
  expect(tasks.getTaskState(DRAW_10_TASK_ID)).toBe(2);
  setTask(DRAW_10_TASK_ID, 10);
  await hall.sync();
  expect(isLit()).toBe(true);
  expect(tasks.getTaskState(DRAW_10_TASK_ID)).toBe(3);
  expect(
    tasks
      .getTaskList()
      .map(({ ID }) => ID)
      .slice(0, 2),
  ).toEqual([DRAW_10_TASK_ID, DRAW_20_TASK_ID]);
});

it("shows no badge for sharing if the player can't share", async () => {
  const tasks = new ShTaskData(SHARE_TASK_GROUP);
  setTask(SHARE_TASK_ID, 1);
  await hall.sync();
  expect(tasks.isTaskRedDot()).toBe(true);
  vi.spyOn(core.Frame, "canShare2SNS").mockReturnValue(false);
  expect(tasks.isTaskRedDot()).toBe(false);
});

it("determines when an event runs", async () => {
  const unknown = new ShTaskData(DRAW_TASK_GROUP, 999);
  const personal = new ShTaskData(DRAW_TASK_GROUP, 28);
  // The record doesn't contain the player's creation time yet.
  expect(unknown.activityStartTime).toBe(0);
  expect(personal.isOpen()).toBe(false);
  const now = ServerTime.getServerTime();
  hall.record.timeManger.CreateTime = now - 29 * TIME_ONE_DAY_SEC;
  await hall.sync();
  const midnight = ServerTime.getOneDayStartTime().sec - 29 * TIME_ONE_DAY_SEC;
  expect(unknown.activityStartTime).toEqual(midnight);
  expect(unknown.isOpen()).toBe(false);
  expect(personal.activityEndTime).toEqual(midnight + 30 * TIME_ONE_DAY_SEC);
  expect(personal.isOpen()).toBe(true);
});

it("shows notices about tasks one after the other", async () => {
  const taskPopup = { comName: "task_popup_cell_1", prefabName: "task_popup_cell_1" } as const;
  const layer = hall.find("fly_anim");
  const findPopup = () => layer.getComponentInChildren(TaskPopupCell1);
  Notifier.trigger(GameEventType.FLY_TASK_POP, { ...taskPopup, task: setTask(DRAW_10_TASK_ID, 3) });
  Notifier.trigger(GameEventType.FLY_TASK_POP, { ...taskPopup, task: setTask(DRAW_20_TASK_ID, 4) });
  Notifier.trigger(GameEventType.FLY_TASK_POP, { ...taskPopup, task: setTask(DRAW_20_TASK_ID, 20) });
  await hall.sync();
  const first = await hall.waitUntil(findPopup);
  expect(first.taskProLab.text).toBe("(3/10)");
  expect(first.completedbg.active).toBe(false);
  await hall.play(2.5);
  const second = await hall.waitUntil(() => (findPopup() === first ? undefined : findPopup()));
  expect(second.taskProLab.text).toBe("(20/20)");
  expect(second.completedbg.active).toBe(true);
  expect(first.isValid).toBe(false);
  await hall.waitUntil(() => second.rewardContent.children.length);
  await hall.play(3);
  expect(layer.children).toEqual([]);
});

it("removes a notice that would cover rewards, and shows it again afterwards", async () => {
  const layer = hall.find("fly_anim");
  const taskPopup = { comName: "task_popup_cell_1", prefabName: "task_popup_cell_1" } as const;
  const showNews = () =>
    Notifier.trigger(GameEventType.FLY_TASK_POP, { ...taskPopup, task: setTask(DRAW_10_TASK_ID, 3) });
  const findPopup = () => layer.getComponentInChildren(TaskPopupCell1);
  showNews();
  await hall.waitUntil(findPopup);
  const result = await hall.openWindow<RewardShowWindow>("reward_show_window", { rewards: {} });
  await hall.play(5);
  expect(findPopup()).toBeUndefined();
  result.close();
  await hall.waitUntil(findPopup);
  await hall.play(3);

  let respond = (_: { Code: number }) => {};
  const draw = holdPopupsDuring(new Promise<{ Code: number }>((resolve) => (respond = resolve)));
  showNews();
  await hall.play(11);
  expect(findPopup(), "not shown during the draw").toBeUndefined();
  respond({ Code: 1 });
  await draw;
  await hall.waitUntil(findPopup);
});

it("doesn't show a notice again if the task's reward was claimed in the meantime", async () => {
  const findPopup = () => hall.find("fly_anim").getComponentInChildren(TaskPopupCell1);
  const task = setTask(DRAW_10_TASK_ID, 10);
  const taskPopup = { comName: "task_popup_cell_1", prefabName: "task_popup_cell_1", task } as const;
  Notifier.trigger(GameEventType.FLY_TASK_POP, taskPopup);
  await hall.waitUntil(findPopup);
  const reward = await hall.openWindow<RewardShowWindow>("reward_show_window", { rewards: {} });
  task.getReward = 1;
  reward.close();
  await hall.play(3.5);
  expect(findPopup()).toBeUndefined();
});

it("holds notices back while the tutorial points at something", async () => {
  const isTeaching = vi.spyOn(GuideManager, "isTeaching").mockReturnValue(true);
  const findPopup = () => hall.find("fly_anim").getComponentInChildren(TaskPopupCell1);
  const taskPopup = { comName: "task_popup_cell_1", prefabName: "task_popup_cell_1" } as const;
  Notifier.trigger(GameEventType.FLY_TASK_POP, { ...taskPopup, task: setTask(DRAW_10_TASK_ID, 3) });
  await hall.play(2);
  expect(findPopup()).toBeUndefined();
  isTeaching.mockReturnValue(false);
  await hall.waitUntil(findPopup);
});

it("shows the tasks for inviting friends", async () => {
  setTask(SHARE_TASK_ID, 1);
  setTask(SHARE_TASK_ID + 1, 1);
  await hall.sync();
  const window = await hall.openWindow<TaskShareWindow>("task_share_window");
  await hall.waitUntil(() => window.list.itemInitCompleted);
  const buttons = window.list.cellItemList.map((cell) =>
    ["share:but", "receive:but", "completed"].find((name) => cell.getChildByName(name)?.active),
  );
  expect(buttons).toEqual(["receive:but", "share:but"]);
});
