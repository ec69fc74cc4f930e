import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { showItems } from "#scripts/commons/goods/show_items";
import type { GameSimpleTask } from "#scripts/entity/task_records";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { TaskConst } from "#scripts/game_data/task_const";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { getRewards, type TaskRow } from "./offered_tasks";

const { Completed, Activated, Received } = TaskConst.TaskState;

/** An event's task: something to do a number of times, and its reward. */
export abstract class MilestoneCell extends CommonTableCell {
  @ncg("normal_bg") normal: Node;
  @ncg("complete_bg") complete: Node;
  @ncg("desc:lab") desc: Label;
  @ncg("progress:lab") progress: Label;
  @ncg("rewards") rewards: Node;
  @ncg({ path: "get_reward:but", type: "Node" }) claimButton: Node;
  @ncg({ path: "goto:but", type: "Node" }) goButton: Node;
  @ncg("received") received: Node;
  protected task: TaskRow | undefined = undefined;

  protected abstract claim(task: TaskRow): unknown;
  protected abstract go(task: TaskRow): unknown;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.TASK_COUNT_UPDATE, this.onCount, this);
  }

  override updateView(_index: number, task: TaskRow) {
    const isSame = task === this.task;
    this.task = task;
    this.redraw(task);
    if (isSame) return;
    showItems(this.rewards, getRewards(task), { scale: 0.72 });
  }

  @ccg("get_reward:but")
  onClickClaim() {
    if (this.task) void this.claim(this.task);
  }

  @ccg("goto:but")
  onClickGo() {
    if (this.task) this.go(this.task);
  }

  private onCount({ ID }: GameSimpleTask) {
    if (this.task?.ID === ID) this.redraw(this.task);
  }

  protected redraw({ ID, count }: TaskRow) {
    const state = GameDataTask.getDailyTaskState(ID);
    this.desc.text = GameDataTask.getTaskDesc(ID, false);
    this.progress.text = `${Math.min(GameDataTask.getTaskCnt(ID), count)}/${count}`;
    this.normal.active = state !== Completed;
    this.complete.active = state === Completed;
    this.claimButton.active = state === Completed;
    this.goButton.active = state === Activated;
    this.received.active = state === Received;
  }
}

/** An event's task with a progress bar. */
export abstract class MilestoneBarCell extends MilestoneCell {
  @ncg("bar:pro") bar: ProgressBar;

  protected override redraw(task: TaskRow) {
    super.redraw(task);
    const { ID, count } = task;
    this.bar.progress = count > 0 ? Math.min(1, GameDataTask.getTaskCnt(ID) / count) : 1;
  }
}
