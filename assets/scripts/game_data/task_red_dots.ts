import type { EventName } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { GameSimpleTask } from "#scripts/entity/task_records";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { providers } from "#scripts/global/definitions/providers";
import { AppConst } from "#scripts/protocol/app_const";
import type { TaskGroup, TaskGroupName, TaskGroups } from "./task_groups";
import { TaskReader } from "./task_reads";

/** Badges that trigger their event only when they change. */
type QuietFlag =
  | "drawHeroWeekRedpoint"
  | "diamondDrawWeekRedpoint"
  | "celebrationRedpoint"
  | "linkageCardWeekRedpoint"
  | "linkageCardAchRedpoint"
  | "linkageCardTasksRedpoint";

/** Available tasks by group, and badges for claimable ones. */
export class TaskRedDots extends TaskReader implements TaskGroups {
  mainTasks: TaskGroup = {};
  dailyTasks: TaskGroup = {};
  shareTasks: TaskGroup = {};
  sevenWelfareTasks: TaskGroup = {};
  battlepassTasks: TaskGroup = {};
  drawHeroWeekTasks: TaskGroup = {};
  diamondDrawWeekTasks: TaskGroup = {};
  celebrationTasks: TaskGroup = {};
  linkageCardWeekTasks: TaskGroup = {};
  linkageCardAchTasks: TaskGroup = {};
  linkageCardTasks: TaskGroup = {};

  dailyTaskRedpoint = false;
  /** Whether a daily reward for watching an ad is available. */
  dailyTaskAdpoint = false;
  shareTaskRedpoint = false;
  /** By event ID. */
  sevenTaskRedpoint: Record<number, boolean> = {};
  bpDailyRedpoint = false;
  bpWeeklyRedpoint = false;
  drawHeroWeekRedpoint = false;
  diamondDrawWeekRedpoint = false;
  celebrationRedpoint = false;
  linkageCardWeekRedpoint = false;
  linkageCardAchRedpoint = false;
  linkageCardTasksRedpoint = false;

  /** The first main task that isn't done or whose reward isn't claimed. */
  mainTask: GameSimpleTask | undefined;
  /** The first available main task, claimed or not. */
  curMainTask: GameSimpleTask | undefined;

  /** Updates that follow a change to a group's tasks. */
  protected readonly refresh: Record<TaskGroupName, () => void> = {
    mainTasks: () => this.chooseMainTask(),
    dailyTasks: () => this.updateDaily(),
    shareTasks: () => this.updateShare(),
    sevenWelfareTasks: () => this.updateSevenWelfare(),
    battlepassTasks: () => this.updateBattlePass(),
    drawHeroWeekTasks: () =>
      this.show("drawHeroWeekRedpoint", this.drawHeroWeekTasks, GameEventType.DRAW_HERO_WEEK_REDPOINT),
    diamondDrawWeekTasks: () =>
      this.show(
        "diamondDrawWeekRedpoint",
        this.diamondDrawWeekTasks,
        GameEventType.DIAMOND_DRAW_WEEK_REDPOINT,
      ),
    celebrationTasks: () =>
      this.show("celebrationRedpoint", this.celebrationTasks, GameEventType.CELE_TASKS_RED_POINT, (id) =>
        this.isCelebratedNow(id),
      ),
    linkageCardWeekTasks: () => this.showLinkage("linkageCardWeekRedpoint", this.linkageCardWeekTasks),
    linkageCardAchTasks: () => this.showLinkage("linkageCardAchRedpoint", this.linkageCardAchTasks),
    linkageCardTasks: () => this.showLinkage("linkageCardTasksRedpoint", this.linkageCardTasks),
  };

  private chooseMainTask() {
    const tasks = Object.values(this.mainTasks);
    this.curMainTask = earliest(tasks);
    this.mainTask = earliest(tasks.filter((task) => !task.getReward));
  }

  private updateDaily() {
    this.dailyTaskRedpoint = false;
    this.dailyTaskAdpoint = false;
    for (const id of this.claimable(this.dailyTasks)) {
      const { actId = 0, actChildId, advertising } = this.getTaskConfigData().getOne(id) ?? {};
      if (actId && !this.checkInTime(actId, actChildId)) continue;
      if (!this.isTaskUnlock(id) || !this.isTaskInTime(id)) continue;
      if (advertising) this.dailyTaskAdpoint = true;
      else this.dailyTaskRedpoint = true;
      if (this.dailyTaskRedpoint) break;
    }
    Notifier.trigger(GameEventType.DAILY_TASK_REDPOINT);
  }

  private updateShare() {
    this.shareTaskRedpoint = this.claimable(this.shareTasks).length > 0;
    Notifier.trigger(GameEventType.SHARE_TASK_REDPOINT);
  }

  private updateSevenWelfare() {
    const events = this.claimable(this.sevenWelfareTasks).map((id) =>
      this.getTaskConfigData().getTaskActId(id),
    );
    this.sevenTaskRedpoint = Object.fromEntries(events.map((event) => [event, true]));
    Notifier.trigger(GameEventType.SEVENWELFARE_REDDOT_UPDATE);
  }

  private updateBattlePass() {
    const tables = this.getTaskConfigData();
    const pools = this.claimable(this.battlepassTasks).map((id) => tables.getField(id, "poolId"));
    const { DayTask, WeekTask } = AppConst.BPTaskPoolID;
    this.bpDailyRedpoint = pools.includes(DayTask);
    this.bpWeeklyRedpoint = pools.includes(WeekTask);
    Notifier.trigger(GameEventType.BATTLEPASS_REDDOT_UPDATE);
    Notifier.trigger(GameEventType.BATTLEPASS_TASK_UPDATE);
  }

  private showLinkage(flag: QuietFlag, group: TaskGroup) {
    this.show(flag, group, GameEventType.LINKAGE_CARD_RED, (id) => this.isFreeOfAds(id));
  }

  private show(flag: QuietFlag, group: TaskGroup, event: EventName, counts = (_id: string) => true) {
    const lit = this.claimable(group).some(counts);
    if (this[flag] === lit) return;
    this[flag] = lit;
    Notifier.trigger(event);
  }

  private claimable(group: TaskGroup) {
    return Object.keys(group).filter((id) => this.isClaimable(id));
  }

  private isCelebratedNow(id: string) {
    const part = this.getTaskConfigData().getField(id, "actChildId");
    return part === providers.celebrationPart() && this.isFreeOfAds(id);
  }

  private isFreeOfAds(id: string) {
    return !this.getTaskConfigData().getField(id, "advertising") || this.isFreeAd();
  }
}

/** Returns the task with the lowest ID, because main tasks follow one another in this order. */
export function earliest(tasks: GameSimpleTask[]) {
  return tasks.reduce<GameSimpleTask | undefined>(
    (first, task) => (first && first.ID <= task.ID ? first : task),
    undefined,
  );
}
