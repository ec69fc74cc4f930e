import { beforeEach, describe, expect, it, vi } from "vitest";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { GameEntity } from "#scripts/entity/game_entity";
import { handleDirtys } from "#scripts/entity/watchers";
import { ActivityDataManager } from "#scripts/game_data/activities/activity_data_manager";
import { ButtonEventInterface } from "#scripts/game_data/button_event_behavior";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { TaskConst } from "#scripts/game_data/task_const";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { providers } from "#scripts/global/definitions/providers";
import { player, publishTables, resetPlayer, tables } from "./feature_managers";

const { TaskState } = TaskConst;

type Row = TableRow<"TaskConfigData">;

// biome-ignore format: pool by pool
const rows = [
  // Main tasks
  createTask(311, 3), createTask(312, 3, { typeId: "kill_enemy_count", count: 3, desc: "i18n_1" }), createTask(313, 3), createTask(350, 3),
  // Daily tasks
  createTask(101, 1), createTask(102, 1, { advertising: 1, desc: "i18n_6009", count: 1 }), createTask(103, 1, { actId: 901 }),
  createTask(104, 1, { unlockSystemType: "Unheard" }), createTask(105, 82, { showDay: 7 }), createTask(106, 1, { actId: 902 }),
  // Battle pass, daily and weekly
  createTask(1201, 12), createTask(1202, 12), createTask(1203, 12), createTask(1301, 13),
  // Server Launch Party, draws, Gloop Festival, Visitors from the Card World
  createTask(401, 4), createTask(3301, 33), createTask(1401, 14), createTask(1402, 14), createTask(7401, 74),
  createTask(2401, 24, { actChildId: 5 }), createTask(2601, 26, { advertising: 1 }), createTask(2701, 27), createTask(3201, 32),
  // In no group
  createTask(8101, 81),
];

function createTask(ID: number, poolId: number, changes: Partial<Row> = {}) {
  return {
    ID,
    poolId,
    count: 2,
    typeId: "",
    actId: 0,
    actChildId: 0,
    advertising: 0,
    showDay: 1,
    ...changes,
  } as Row;
}

const createActivity = (ID: number, BeginTime: string) => ({ ID, TimeType: 2, BeginTime, RunTime: 60 });

const testedTables = {
  ...tables,
  TaskConfigData: rows,
  ActivityConfigData: [
    createActivity(901, "2026-12-23 06:30:00"),
    createActivity(902, "2026-12-23 05:30:00"),
  ] as never,
  ActivitySubConfigData: [{ ...createActivity(77, "2026-12-23 06:59:59") }] as never,
};
publishTables(testedTables);
GameDataTask.init();

/** Returns the events since the last call, in order. */
const takeEvents = (() => {
  const events: string[] = [];
  for (const [name, key] of Object.entries(GameEventType)) {
    if (typeof key === "string") Notifier.listen(key, () => void events.push(name));
  }
  return () => events.splice(0, events.length);
})();

/** Offers tasks with their count and whether they were claimed, as deltas do. `null` removes a task. */
function setTasks(tasks: Record<number, [count: number, getReward?: number] | null>) {
  for (const [id, task] of Object.entries(tasks)) {
    const [count, getReward = 0] = task ?? [];
    if (task)
      player.GameSimpleTaskManager.MsgReadFromBuffer({ [id]: { 0: Number(id), 1: count, 2: getReward } });
    else player.GameSimpleTaskManager.remove(id);
  }
  handleDirtys(player);
}

beforeEach(() => {
  vi.restoreAllMocks();
  resetPlayer();
  Object.assign(SystemInfo, {
    taskOptimize: 1,
    mainTaskOptimize: 1,
    taskCheckTime: 1,
    checkInitSubTasksMode: 1,
  });
  GameDataTask.clientTaskCnt = {};
  Notifier.trigger(GameEventType.GAME_PLAYER_INIT);
  takeEvents();
});

describe("the main task", () => {
  it("is the first unclaimed one, while `getCurMainTaskId` returns the first one that is offered", () => {
    setTasks({ 313: [0], 312: [0], 311: [2, 1] });
    expect(GameDataTask.mainTask?.ID).toBe(312);
    expect(GameDataTask.getCurMainTaskId()).toBe(311);
    const states = [300, 311, 350].map((id) => GameDataTask.getMainTaskState(id));
    expect(states).toEqual([TaskState.Received, TaskState.Received, TaskState.Unactivated]);

    setTasks({ 311: null, 312: [3] });
    expect(GameDataTask.getMainTaskState(312)).toBe(TaskState.Completed);
    expect([311, 312, 313].map((id) => GameDataTask.isMainTaskUnlock(id))).toEqual([true, true, false]);
    setTasks({ 312: null, 313: [0] });
    expect(GameDataTask.getMainTaskState(313)).toBe(TaskState.Activated);
    setTasks({ 313: null });
    expect(GameDataTask.mainTask).toBeUndefined();
    expect(GameDataTask.getMainTaskState(1)).toBe(TaskState.Unactivated);
  });

  it("is reported when it changes, not with every other task", () => {
    const taskEvents = ["TASK_MAIN_UPDATE", "TASK_DAILY_UPDATE", "SYSTEM_UNLOCK", "GUIDE_TRY_START"];
    const takeTaskEvents = () => takeEvents().filter((name) => taskEvents.includes(name));
    setTasks({ 311: [0] });
    expect(takeTaskEvents()).toEqual(taskEvents);
    setTasks({ 101: [1] });
    expect(takeTaskEvents()).toEqual([]);

    SystemInfo.mainTaskOptimize = 0;
    setTasks({ 101: [2], 312: [0], 311: [0, 1] });
    expect(takeTaskEvents()).toEqual([...taskEvents, ...taskEvents, ...taskEvents]);
    expect(GameDataTask.mainTask?.ID).toBe(312);
    expect(GameDataTask.getCurMainTaskId()).toBe(311);
  });

  it("is never missing while the next one replaces it", () => {
    setTasks({ 311: [2] });
    const tasks: number[] = [];
    Notifier.listen(
      GameEventType.SYSTEM_UNLOCK,
      () => void tasks.push(GameDataTask.getCurMainTaskId()),
      tasks,
    );
    setTasks({ 311: null, 312: [0] });
    Notifier.ignoreScope(tasks);
    expect(new Set(tasks)).toEqual(new Set([312]));
  });

  it("counts kills before the server does", () => {
    I18N.langCfg = new Map([["i18n_1", "Beat enemies"]]);
    setTasks({ 311: [1] });
    Notifier.trigger("ENEMY_DEAD");
    expect(GameDataTask.getTaskCnt(311)).toBe(1);
    setTasks({ 311: null, 312: [1] });
    takeEvents();
    Notifier.trigger("ENEMY_DEAD");
    expect(takeEvents()).toEqual(["TASK_MAIN_UPDATE", "GUIDE_TRY_START"]);
    expect(GameDataTask.getTaskDesc(312)).toBe("Beat enemies(2/3)");
    for (let kills = 0; kills < 4; kills++) Notifier.trigger("ENEMY_DEAD");
    expect(GameDataTask.getTaskDesc(312)).toBe("Beat enemies(3/3)");
    expect(GameDataTask.getTaskDesc(312, false)).toBe("Beat enemies");
    // The server would refuse the reward until it knows of these kills.
    expect(GameDataTask.getDailyTaskState(312)).toBe(TaskState.Activated);
    setTasks({ 312: [3] });
    expect(GameDataTask.getDailyTaskState(312)).toBe(TaskState.Completed);
    // The player has continued on another device.
    setTasks({ 312: [9] });
    expect(GameDataTask.getTaskCnt(312)).toBe(9);
    // The task is offered again.
    setTasks({ 312: null });
    setTasks({ 312: [0] });
    expect(GameDataTask.getTaskCnt(312)).toBe(0);
  });
});

describe("daily tasks", () => {
  const getBadges = () => [GameDataTask.dailyTaskRedpoint, GameDataTask.dailyTaskAdpoint];

  it("light one badge if they can be claimed, and another if an ad comes first", () => {
    setTasks({ 101: [1], 102: [1] });
    expect(getBadges()).toEqual([false, true]);
    setTasks({ 101: [2] });
    expect(getBadges()).toEqual([true, false]);
    setTasks({ 101: [2, 1], 102: [1, 1] });
    expect(getBadges()).toEqual([false, false]);
  });

  it("light no badge while they are locked or their activity is over", () => {
    setTasks({ 104: [2], 106: [2] });
    expect(getBadges()).toEqual([false, false]);
    // The task's activity runs from 6:30 to 7:30, and it is 7:00.
    setTasks({ 103: [2] });
    expect(getBadges()).toEqual([true, false]);
    expect(GameDataTask.isTaskInTime(106)).toBe(false);
    expect(GameDataTask.isTaskInTime(101)).toBe(true);
    SystemInfo.taskCheckTime = 0;
    expect(GameDataTask.isTaskInTime(106)).toBe(true);
  });

  it("follow the times of an activity's part if they belong to one", () => {
    const running = [
      GameDataTask.checkInTime(902, 77),
      GameDataTask.checkInTime(901),
      GameDataTask.checkInTime(903),
    ];
    expect(running).toEqual([true, true, false]);
  });

  it("wait for their day and their activity", () => {
    const getTodaysIds = () => Object.keys(GameDataTask.getDailyTasks());
    vi.spyOn(ActivityDataManager, "isActOpenByActId").mockImplementation((id) => id !== 902);
    expect(getTodaysIds()).toEqual(["101", "102", "103", "104"]);
    // Moves the clock from Wednesday to Sunday, the day on which this task is offered.
    ServerTime._delta = 4 * TIME_ONE_DAY_MSEC;
    expect(getTodaysIds()).toContain("105");
    ServerTime._delta = 0;
  });

  it("are described as claimable if no ad has to be watched", () => {
    I18N.langCfg = new Map([
      ["i18n_6009", "Watch ads"],
      ["i18n_267", "Claim Reward"],
    ]);
    expect(GameDataTask.getTaskDesc(102)).toBe("Claim Reward");
    Object.assign(SystemInfo, { freedReceive: false });
    expect(GameDataTask.getTaskDesc("102")).toBe("Watch ads");
    Object.assign(SystemInfo, { freedReceive: true });
  });
});

it("lists claimable tasks of the battle pass first, daily ones before weekly ones", () => {
  setTasks({ 1201: [2], 1202: [2], 1203: [1], 1301: [2] });
  const claim = RewardStatus.CanRecevie;
  const undone = RewardStatus.UnDone;
  expect(GameDataTask.getBattlePassTaskList()).toEqual([
    { taskId: 1202, poolId: 12, status: claim },
    { taskId: 1201, poolId: 12, status: claim },
    { taskId: 1301, poolId: 13, status: claim },
    { taskId: 1203, poolId: 12, status: undone },
  ]);
  expect(GameDataTask.bpDailyRedpoint).toBe(true);
  expect(GameDataTask.bpWeeklyRedpoint).toBe(true);
  setTasks({ 1201: [2, 1], 1202: [2, 1] });
  expect(GameDataTask.getBattlePassTaskList().at(-1)?.status).toBe(RewardStatus.HasRecevie);
  expect(GameDataTask.bpDailyRedpoint).toBe(false);
  expect(GameDataTask.bpWeeklyRedpoint).toBe(true);
});

it("lights the badge of the event that the seven-day tasks belong to", () => {
  setTasks({ 401: [1], 3301: [2] });
  expect(GameDataTask.sevenTaskRedpoint).toEqual({ 20: true });
  expect(takeEvents()).toContain("SEVENWELFARE_REDDOT_UPDATE");
});

it("reports a draw's badge only when it changes, but every changed task", () => {
  setTasks({ 1401: [2] });
  expect(takeEvents()).toEqual(expect.arrayContaining(["DRAW_HERO_WEEK_REDPOINT", "DRAW_WEEK_TASK_CHAGNGE"]));
  setTasks({ 1402: [2] });
  const second = takeEvents();
  expect(second).toContain("DRAW_WEEK_TASK_CHAGNGE");
  expect(second).not.toContain("DRAW_HERO_WEEK_REDPOINT");
  setTasks({ 1401: null, 1402: [2, 1] });
  expect(GameDataTask.drawHeroWeekRedpoint).toBe(false);
  expect(takeEvents().includes("DRAW_HERO_WEEK_REDPOINT")).toBe(true);
});

it("lights the badges of the celebration and the cards only for rewards that are available now", () => {
  const isFree = vi.spyOn(ButtonEventInterface, "bActivitedFreeAD").mockReturnValue(false);
  providers.getCelebrationPart = () => undefined;
  setTasks({ 2401: [2], 2601: [2], 2701: [2], 3201: [1] });
  const { celebrationRedpoint, linkageCardWeekRedpoint, linkageCardAchRedpoint, linkageCardTasksRedpoint } =
    GameDataTask;
  expect(celebrationRedpoint).toBe(false);
  expect(linkageCardWeekRedpoint).toBe(false);
  expect(linkageCardAchRedpoint).toBe(true);
  expect(linkageCardTasksRedpoint).toBe(false);
  isFree.mockReturnValue(true);
  providers.getCelebrationPart = () => 5;
  Notifier.trigger(GameEventType.GAME_PLAYER_INIT);
  expect(GameDataTask.celebrationRedpoint).toBe(true);
  expect(GameDataTask.linkageCardWeekRedpoint).toBe(true);
});

it("reports what changes in a task, even in one without a group", () => {
  const counts = vi.fn();
  Notifier.listen(GameEventType.TASK_COUNT_UPDATE, counts);
  setTasks({ 8101: [5] });
  takeEvents();
  player.GameSimpleTaskManager.MsgReadFromBuffer({ 8101: { 2: 1, 4: 9 } });
  handleDirtys(player);
  expect(takeEvents().sort()).toEqual(["TASK_FINISH_UPDATE", "TASK_GETREWARD_UPDATE"]);
  expect(counts).toHaveBeenCalledExactlyOnceWith(player.GameSimpleTaskManager.get(8101));
});

it("groups the tasks once the tables have loaded, however late", () => {
  const task = Object.assign(new GameEntity.GameSimpleTask(), { ID: 311, count: 1 });
  player.GameSimpleTaskManager.add(311, task);
  GameDataTask.initSubTasksFlag = false;
  const late = vi.spyOn(GameDataTask, "getTaskConfigData").mockReturnValue(undefined as never);
  Notifier.trigger(GameEventType.GAME_PLAYER_INIT);
  handleDirtys(player);
  expect(GameDataTask.mainTask).toBeUndefined();
  expect(GameDataTask.initSubTasksFlag).toBe(false);
  late.mockRestore();
  publishTables(testedTables);
  expect(GameDataTask.mainTask).toEqual(task);
  expect(GameDataTask.initSubTasksFlag).toBe(true);
});

it("keeps its groups if building new ones fails, and rebuilds them on request", () => {
  setTasks({ 311: [0] });
  const { mainTask } = GameDataTask;
  const broken = vi.spyOn(GameDataTask, "getTaskManager").mockImplementation(() => {
    throw new Error("not yet");
  });
  GameDataTask.initSubTasksFlag = false;
  const error = vi.spyOn(console, "error").mockReturnValue();
  Notifier.trigger(GameEventType.GAME_PLAYER_INIT);
  expect(error).toHaveBeenCalled();
  expect(GameDataTask.mainTask).toEqual(mainTask);
  expect(GameDataTask.initSubTasksFlag).toBe(false);
  broken.mockRestore();
  error.mockRestore();
  const ga = vi.spyOn(GALog, "ga").mockReturnValue();
  GameDataTask.checkInitSubTasks();
  expect(GameDataTask.initSubTasksFlag).toBe(true);
  takeEvents();
  GameDataTask.checkInitSubTasks();
  expect(takeEvents()).toEqual([]);
  SystemInfo.checkInitSubTasksMode = 2;
  GameDataTask.checkInitSubTasks();
  expect(takeEvents()).toContain("DAILY_TASK_REDPOINT");
  expect(ga.mock.calls).toEqual([
    ["c_tech", { name: "check_task_1" }],
    ["c_tech", { name: "check_task_2" }],
  ]);
});
