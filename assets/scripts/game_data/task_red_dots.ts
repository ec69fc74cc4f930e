import type { EventName } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { GameSimpleTask } from "#scripts/entity/task_records";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { providers } from "#scripts/global/definitions/providers";
import { AppConst } from "#scripts/protocol/app_const";
import type { TaskGroup, TaskGroupName, TaskGroups } from "./task_groups";
import { TaskReader } from "./task_reader";

/** Badges that trigger their event only when they change. */
type BadgeFlag =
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
  /**
   * Whether a daily reward for watching an ad is available. Only reliable while `dailyTaskRedpoint` is false.
   */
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

  /** The first main task whose reward isn't claimed yet. */
  mainTask: GameSimpleTask | undefined;
  /** The first available main task, claimed or not. */
  curMainTask: GameSimpleTask | undefined;

  /** Updates that follow a change to a group's tasks. */
  protected readonly updateByGroup: Record<TaskGroupName, () => void> = {
    mainTasks: () => this.updateMainTasks(),
    dailyTasks: () => this.updateDailyTaskBadges(),
    shareTasks: () => this.updateShare(),
    sevenWelfareTasks: () => this.updateSevenWelfare(),
    battlepassTasks: () => this.updateBattlePass(),
    drawHeroWeekTasks: () =>
      this.updateBadge("drawHeroWeekRedpoint", this.drawHeroWeekTasks, GameEventType.DRAW_HERO_WEEK_REDPOINT),
    diamondDrawWeekTasks: () =>
      this.updateBadge(
        "diamondDrawWeekRedpoint",
        this.diamondDrawWeekTasks,
        GameEventType.DIAMOND_DRAW_WEEK_REDPOINT,
      ),
    celebrationTasks: () =>
      this.updateBadge(
        "celebrationRedpoint",
        this.celebrationTasks,
        GameEventType.CELE_TASKS_RED_POINT,
        (id) => this.isInRunningCelebration(id),
      ),
    linkageCardWeekTasks: () => this.updateLinkageBadge("linkageCardWeekRedpoint", this.linkageCardWeekTasks),
    linkageCardAchTasks: () => this.updateLinkageBadge("linkageCardAchRedpoint", this.linkageCardAchTasks),
    linkageCardTasks: () => this.updateLinkageBadge("linkageCardTasksRedpoint", this.linkageCardTasks),
  };

  private updateMainTasks() {
    const tasks = Object.values(this.mainTasks);
    this.curMainTask = findFirstTask(tasks);
    this.mainTask = findFirstTask(tasks.filter((task) => !task.getReward));
  }

  private updateDailyTaskBadges() {
    this.dailyTaskRedpoint = false;
    this.dailyTaskAdpoint = false;
    for (const id of this.getClaimableIds(this.dailyTasks)) {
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
    this.shareTaskRedpoint = this.getClaimableIds(this.shareTasks).length > 0;
    Notifier.trigger(GameEventType.SHARE_TASK_REDPOINT);
  }

  private updateSevenWelfare() {
    const events = this.getClaimableIds(this.sevenWelfareTasks).map((id) =>
      this.getTaskConfigData().getTaskActId(id),
    );
    this.sevenTaskRedpoint = Object.fromEntries(events.map((event) => [event, true]));
    Notifier.trigger(GameEventType.SEVENWELFARE_REDDOT_UPDATE);
  }

  private updateBattlePass() {
    const tables = this.getTaskConfigData();
    const pools = this.getClaimableIds(this.battlepassTasks).map((id) => tables.getField(id, "poolId"));
    const { DayTask, WeekTask } = AppConst.BPTaskPoolID;
    this.bpDailyRedpoint = pools.includes(DayTask);
    this.bpWeeklyRedpoint = pools.includes(WeekTask);
    Notifier.trigger(GameEventType.BATTLEPASS_REDDOT_UPDATE);
    Notifier.trigger(GameEventType.BATTLEPASS_TASK_UPDATE);
  }

  private updateLinkageBadge(flag: BadgeFlag, group: TaskGroup) {
    this.updateBadge(flag, group, GameEventType.LINKAGE_CARD_RED, (id) => this.needsNoAd(id));
  }

  private updateBadge(
    flag: BadgeFlag,
    group: TaskGroup,
    event: EventName,
    isRelevant = (_id: string) => true,
  ) {
    const isLit = this.getClaimableIds(group).some(isRelevant);
    if (this[flag] === isLit) return;
    this[flag] = isLit;
    Notifier.trigger(event);
  }

  private getClaimableIds(group: TaskGroup) {
    return Object.keys(group).filter((id) => this.isClaimable(id));
  }

  private isInRunningCelebration(id: string) {
    const part = this.getTaskConfigData().getField(id, "actChildId");
    return part === providers.getCelebrationPart() && this.needsNoAd(id);
  }

  private needsNoAd(id: string) {
    return !this.getTaskConfigData().getField(id, "advertising") || this.isFreeAd();
  }
}

/** Returns the task with the lowest ID, because main tasks follow one another in this order. */
export function findFirstTask(tasks: GameSimpleTask[]) {
  return tasks.reduce<GameSimpleTask | undefined>(
    (first, task) => (first && first.ID <= task.ID ? first : task),
    undefined,
  );
}
