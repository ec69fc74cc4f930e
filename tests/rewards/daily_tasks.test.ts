import { beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import type { Node } from "#engine/node";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import { DailyTaskItem } from "#scripts/commons/rewards/daily_task_item";
import { GameEntity } from "#scripts/entity/game_entity";
import { ButtonEventInterface as ads } from "#scripts/game_data/button_event_behavior";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { DailyHandbookWindow } from "#scripts/rewards/daily_handbook_window";
import type { DailyTaskView } from "#scripts/rewards/daily_task_view";
import type { TaskDailyAdWindow } from "#scripts/rewards/task_daily_ad_window";
import { GEM_ID } from "#server/game/items";
import { type OpenHall, openHall, recordEvents } from "../hall/open_hall";

const LOGIN_TASK_ID = 51001001;
const KILL_TASK_ID = 51001002;
const BLOCK_TASK_ID = 51001007;
const SHARE_TASK_ID = 51001013;
const DUNGEON_TASK_ID = 51001014;
const SATURDAY_TASK_ID = 51001016;

const adStatus = { type: 1, cnt: 0, totalCnt: 0, maxCnt: 1000, leftTime: 0, freeTag: false };
let hall: OpenHall;

/** Sets the player's progress in a task. */
function setTask(ID: number, count: number, getReward = 0) {
  const tasks = hall.record.GameSimpleTaskManager;
  const task = tasks.get(ID) ?? new GameEntity.GameSimpleTask();
  Object.assign(task, { ID, count, getReward });
  if (!tasks.get(ID)) tasks.add(ID, task);
}

async function openTasks() {
  const window = await hall.openWindow<DailyHandbookWindow>("daily_handbook_window");
  const view = await hall.waitUntil(() =>
    window.node.getComponentInChildren<DailyTaskView>("daily_task_view"),
  );
  await hall.waitUntil(() => view.list.itemInitCompleted);
  return view;
}

const getIds = (view: DailyTaskView) => (view.list.cellDatalist as { ID: number }[]).map(({ ID }) => ID);

const findCell = (view: DailyTaskView, id: number) =>
  view.list.cellItemList
    .find((cell) => cell.cellID === getIds(view).indexOf(id))
    ?.getComponent(DailyTaskItem) as DailyTaskItem;

beforeEach(async () => {
  hall = await openHall();
  Object.assign(adStatus, { freeTag: false });
  vi.spyOn(ads, "getBtnAdStatus").mockReturnValue(adStatus);
  vi.spyOn(core.Frame, "canShare2SNS").mockReturnValue(true);
  // Disable the tutorial, which would catch the taps.
  Object.assign(SystemInfo, { unLockAll: true, guideOpen: 0 });
  vi.spyOn(ServerTime, "getDay").mockReturnValue(1);
  setTask(LOGIN_TASK_ID, 1, 1);
  setTask(KILL_TASK_ID, 200);
  setTask(DUNGEON_TASK_ID, 3);
  await hall.sync();
});

it("lists claimable tasks first, then sharing, then the others, and claimed tasks last", async () => {
  const ids = getIds(await openTasks());
  expect(ids.slice(0, 4)).toEqual([KILL_TASK_ID, DUNGEON_TASK_ID, SHARE_TASK_ID, 51001003]);
  expect(ids.at(-1)).toBe(LOGIN_TASK_ID);
});

it("opens on the first tab, whichever tab was selected last", async () => {
  const open = () => hall.openWindow<DailyHandbookWindow>("daily_handbook_window");
  const window = await open();
  window.tabs.changeTab(2);
  window.close();
  await hall.play(1);
  expect((await open()).tabs.getTabIdx()).toBe(0);
});

it("counts down to the next day, and then to the day after", async () => {
  const setTimeUntilReset = async (milliseconds: number) => {
    hall.record.timeManger.dailyTaskResetTime = clock.now() + milliseconds;
    await hall.sync();
  };
  await setTimeUntilReset(2000);
  const view = await openTasks();
  await hall.play(3);
  expect(view.time.text).toBe("00:00:00");
  await setTimeUntilReset(TIME_ONE_HOUR_MSEC);
  await hall.play(2);
  expect(view.time.text).toMatch(/^00:59:/);
});

it("hides tasks that can't be done", async () => {
  const view = await openTasks();
  const getShownTasks = () => {
    view.onEnable();
    return [SHARE_TASK_ID, SATURDAY_TASK_ID, KILL_TASK_ID].map((id) => getIds(view).includes(id));
  };
  expect(getShownTasks()).toEqual([true, false, true]);
  // Sunday is the last day of the week.
  vi.spyOn(ServerTime, "getDay").mockReturnValue(0);
  vi.spyOn(core.Frame, "canShare2SNS").mockReturnValue(false);
  vi.spyOn(ConfigLoad.TaskConfigData, "getAllDailyTask").mockReturnValue({
    [KILL_TASK_ID]: { ...ConfigLoad.TaskConfigData.getOne(KILL_TASK_ID), actId: 3 } as never,
    [SATURDAY_TASK_ID]: ConfigLoad.TaskConfigData.getOne(SATURDAY_TASK_ID) as never,
  });
  vi.spyOn(GameDataTask, "checkInTime").mockReturnValue(false);
  expect(getShownTasks()).toEqual([false, true, false]);
});

it("adds the tasks of a feature that is unlocked while the window is open", async () => {
  SystemInfo.unLockAll = false;
  const reach = (stage: number) => {
    hall.record.MaxProgress = stage;
    return hall.sync();
  };
  await reach(220101105);
  const view = await openTasks();
  expect(getIds(view)).not.toContain(BLOCK_TASK_ID);
  await reach(220605011);
  expect(getIds(view)).toContain(BLOCK_TASK_ID);
});

it("shows each state of a task", async () => {
  const view = await openTasks();
  const readState = (id: number) => {
    const cell = findCell(view, id);
    const [normal, ad] = [cell.getRewardBtn, cell.getRewardAdBtn].map(
      (button) => button.node.active && button.interactable,
    );
    return {
      text: cell.descLbl.text,
      button: cell.getRewardBtn.node.active ? cell.getRewardLbl.text : "",
      taps: normal || ad,
      signs: [cell.video, cell.shareIcon, cell.redpoint.node, cell.maskBg]
        .map(({ activeInHierarchy: on }) => Number(on))
        .join(""),
    };
  };
  expect([KILL_TASK_ID, DUNGEON_TASK_ID, SHARE_TASK_ID, 51001003].map(readState)).toEqual([
    { text: "Defeat monsters(200/200)", button: "Claim Reward", taps: true, signs: "0010" },
    { text: "Win dungeon fights(3/3)", button: "", taps: true, signs: "1000" },
    { text: "Share the game with friends", button: "", taps: true, signs: "0100" },
    { text: "Raise ATK(0/20)", button: "Claim Reward", taps: false, signs: "0000" },
  ]);
  adStatus.freeTag = true;
  view.onEnable();
  await hall.waitUntil(() => view.list.itemInitCompleted);
  expect(readState(DUNGEON_TASK_ID).signs).toBe("0000");
  expect(findCell(view, DUNGEON_TASK_ID).getRewardAdLbl.node.active).toBe(true);
});

it("claims a reward once, animates it, and moves the task to the end", async () => {
  const view = await openTasks();
  const rewards = recordEvents(GameEventType.TASK_DAILY_REWARD);
  const { getRewardBtn } = findCell(view, KILL_TASK_ID);
  const tap = () => hall.tap(getRewardBtn.node);
  tap();
  tap();
  expect(hall.takeRequests("TaskGetReward")).toMatchObject([{ TaskId: KILL_TASK_ID }]);
  await hall.server.respond("TaskGetReward", { Code: 7 });
  expect(rewards).toEqual([]);
  await hall.play(0.4);
  tap();
  await hall.server.respond("TaskGetReward", { Code: 0, Rewards: { 11024102: 10 } });
  expect(rewards.length).toBe(1);
  expect(view.flyAnim.node.children.length).toBe(8);
  view.list.scrollToIndexItem(5);
  const position = view.list.getScrollOffset();
  setTask(KILL_TASK_ID, 200, 1);
  await hall.sync();
  await hall.waitUntil(() => view.list.itemInitCompleted);
  expect(view.list.getScrollOffset()).toEqual(position);
  expect(getIds(view).slice(-2)).toEqual([LOGIN_TASK_ID, KILL_TASK_ID]);
});

it("rewards ads and counts shares", async () => {
  const view = await openTasks();
  const rewards = recordEvents(GameEventType.TASK_DAILY_REWARD);
  const start = vi.spyOn(core.Share, "start").mockReturnValue();
  hall.tap(findCell(view, SHARE_TASK_ID).getRewardAdBtn.node);
  expect(start.mock.calls[0][0].shareKey).toBe("dfuffrywu383");
  // The connection may have been lost in the meantime.
  const login = vi.spyOn(core.LoginManager, "isContentServer", "get").mockReturnValue(false);
  start.mock.calls[0][0].success?.();
  await hall.play(0.1);
  expect(hall.takeRequests("Up_Task")).toEqual([]);
  login.mockReturnValue(true);
  await hall.play(2);
  expect(hall.takeRequests("Up_Task")).toMatchObject([{ typeId: "share_game" }]);

  hall.tap(findCell(view, DUNGEON_TASK_ID).getRewardAdBtn.node);
  const window = await hall.findWindow<TaskDailyAdWindow>("task_daily_ad_window");
  // Wait, because buttons are disabled for a moment after two quick taps.
  await hall.play(0.5);
  const watch = () => hall.tap(window.node.find("win_node.bg.ad:but") as Node);
  const ad = vi.spyOn(ads, "btnClickEvent").mockRejectedValueOnce("i18n_11854");
  watch();
  await hall.play(0.5);
  expect(window.isShow).toBe(true);
  expect(rewards.length).toBe(0);
  ad.mockResolvedValue({ Rewards: { [GEM_ID]: 200 }, argument_1: DUNGEON_TASK_ID });
  watch();
  watch();
  await hall.play(0.3);
  expect(ad.mock.calls).toEqual([
    [20, DUNGEON_TASK_ID],
    [20, DUNGEON_TASK_ID],
  ]);
  expect(window.isShow).toBe(false);
  expect(rewards.length).toBe(1);

  // The reward may have arrived although the response was lost.
  const reopenedWindow = await hall.openWindow<TaskDailyAdWindow>("task_daily_ad_window", {
    taskId: DUNGEON_TASK_ID,
  });
  setTask(DUNGEON_TASK_ID, 3, 1);
  await hall.sync();
  hall.tap(reopenedWindow.node.find("win_node.bg.ad:but") as Node);
  await hall.play(0.5);
  expect(reopenedWindow.isShow).toBe(false);
  expect(ad).toHaveBeenCalledTimes(2);
});

it("describes ad tasks as plain claims if there are no ads", () => {
  const dailyTasks = Object.values(ConfigLoad.TaskConfigData.getAll()).filter(
    ({ typeId }) => typeId === "watch_ad_count",
  );
  expect(new Set(dailyTasks.map(({ ID }) => GameDataTask.getTaskDesc(ID, false)))).toEqual(
    new Set(["Claim Reward"]),
  );
});

it("a quick second tap doesn't share the game when the sharing task has just moved under the pointer", async () => {
  adStatus.freeTag = true;
  vi.spyOn(ads, "btnClickEvent").mockResolvedValue({
    Rewards: { [GEM_ID]: 200 },
    argument_1: DUNGEON_TASK_ID,
  });
  const start = vi.spyOn(core.Share, "start").mockReturnValue();
  const view = await openTasks();
  const tap = (id: number) => hall.tap(findCell(view, id).getRewardAdBtn.node);
  tap(DUNGEON_TASK_ID);
  setTask(DUNGEON_TASK_ID, 3, 1);
  await hall.sync();
  await hall.waitUntil(() => view.list.itemInitCompleted);
  tap(SHARE_TASK_ID);
  expect(start).not.toHaveBeenCalled();
  await hall.play(0.6);
  tap(SHARE_TASK_ID);
  expect(start).toHaveBeenCalledOnce();
});
