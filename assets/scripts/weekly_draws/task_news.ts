import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { TaskPopup } from "#scripts/commons/rewards/task_popup_cell_common";
import type { GameSimpleTask } from "#scripts/entity/task_records";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { AppConst } from "#scripts/protocol/app_const";

const { DrawHeroWeek, NewHandDrawHeroWeek } = AppConst.TaskType;
const HERO_WEEK_TASK_TYPES: readonly (number | undefined)[] = [DrawHeroWeek, NewHandDrawHeroWeek];

const getPopupOptions = ({ ID }: GameSimpleTask): Omit<TaskPopup, "task"> =>
  HERO_WEEK_TASK_TYPES.includes(ConfigLoad.TaskConfigData.getTaskType(ID))
    ? { comName: "draw_hero_week_task_popup_cell", prefabName: "task_popup_cell_1" }
    : { comName: "diamond_draw_week_task_popup_cell" };

const getRemainingCount = ({ ID, count }: GameSimpleTask) =>
  (ConfigLoad.TaskConfigData.getField(ID, "count") ?? 0) - count;

/**
 * Announces progress in the tasks of summon weeks. A summon changes several tasks at the same time, but only
 * the one closest to completion gets a popup.
 */
class TaskNews {
  private changedTasks: GameSimpleTask[] = [];
  /** Progress of each task at the login, or at its last change. */
  private readonly countsById = new Map<number, number>();

  constructor() {
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.onLogin, this);
    Notifier.listen(GameEventType.DRAW_WEEK_TASK_CHAGNGE, this.onChange, this);
  }

  /** Stores the progress, because after a login each task triggers a change even without progress. */
  private onLogin() {
    const { GameSimpleTaskManager: tasks } = GameDataPlayer.getGamePlayer();
    for (const { ID, count } of tasks.values()) this.countsById.set(ID, count);
  }

  private onChange(task: GameSimpleTask | undefined) {
    if (task) {
      const before = this.countsById.get(task.ID) ?? 0;
      this.countsById.set(task.ID, task.count);
      if (task.count !== before && !task.getReward) this.changedTasks.push(task);
    }
    scheduler.once(this, this.notify, 0);
  }

  private readonly notify = () => {
    Notifier.trigger(GameEventType.DRAW_HERO_WEEK_TASK_LIST);
    Notifier.trigger(GameEventType.DIAMOND_DRAW_WEEK_TASK_LIST);
    const tasks = this.changedTasks.splice(0);
    if (tasks.length === 0) return;
    const task = tasks.reduce((nearest, other) =>
      getRemainingCount(other) < getRemainingCount(nearest) ? other : nearest,
    );
    Notifier.trigger(GameEventType.FLY_TASK_POP, { task, ...getPopupOptions(task) });
  };
}

export const taskNews = new TaskNews();
