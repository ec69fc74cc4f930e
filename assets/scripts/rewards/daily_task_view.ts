import { component } from "#engine/component";
import type { Point } from "#engine/geometry";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { type ClaimResponse, TaskFlyAnim } from "#scripts/commons/rewards/task_fly_anim";
import type { GameSimpleTask } from "#scripts/entity/task_records";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { DailyTaskList } from "./daily_task_list";
import { DayCountdown } from "./day_countdown";

/** The daily tasks, with the time until the next ones. */
@component("daily_task_view")
export class DailyTaskView extends BaseView {
  static readonly resPath = "prefab/hall/task/daily_task_view";

  override autoRelease = false;

  @ncg({ path: "common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg({ path: "fly_anim", comp: TaskFlyAnim, type: TaskFlyAnim }) flyAnim: TaskFlyAnim;
  @ncg({ path: "refresh", comp: DayCountdown, type: DayCountdown }) refresh: DayCountdown;
  @ncg("refresh.time:lab") time: Label;
  private readonly tasks = new DailyTaskList();

  override onLoad() {
    super.onLoad();
    if ((SystemInfo as { tempDailyTaskEvent?: unknown }).tempDailyTaskEvent) {
      Notifier.listen(GameEventType.TASK_DAILY_UPDATE, this.onTasksUpdate, this);
    } else {
      for (const event of [GameEventType.TASK_COUNT_UPDATE, GameEventType.TASK_GETREWARD_UPDATE])
        Notifier.listen(event, this.onTaskUpdate, this);
    }
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.onTasksUpdate, this);
    Notifier.listen(GameEventType.TASK_DAILY_REWARD, this.onReward, this);
  }

  override onEnable() {
    super.onEnable();
    this.tasks.sort();
    this.list.createCellListByData(this.tasks.tasks);
    this.refresh.follow(this.time);
  }

  /** Rebuilds the list if a task has changed its position. The cells update themselves. */
  private onTaskUpdate({ ID }: GameSimpleTask) {
    if (!this.node.activeInHierarchy || !this.tasks.hasMoved(ID)) return;
    this.tasks.sort();
    this.rebuild();
  }

  private onTasksUpdate() {
    if (this.node.activeInHierarchy && this.tasks.sort()) this.rebuild();
  }

  /** Rebuilds the list, and keeps the scroll position. */
  private rebuild() {
    this.list.createCellListByData(this.tasks.tasks, true);
  }

  private onReward(response: ClaimResponse, worldPos: Point) {
    this.flyAnim.onResTaskGetReward(response, this.flyAnim.node, worldPos);
  }
}
