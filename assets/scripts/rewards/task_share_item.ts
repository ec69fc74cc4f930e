import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { TaskRow } from "#scripts/commons/rewards/offered_tasks";
import { shareGame } from "#scripts/commons/rewards/share_game";
import { claimTask, showTaskReward } from "#scripts/commons/rewards/task_claims";
import type { GameSimpleTask } from "#scripts/entity/task_records";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { TaskConst } from "#scripts/game_data/task_const";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";

const { TaskState } = TaskConst;

/** A number of friends to invite, and the reward for it. */
@component("task_share_item")
export class TaskShareItem extends CommonTableCell {
  @ncg("desc:lab") desc: Label;
  @ncg("progress_bar:pro") progress: ProgressBar;
  @ncg("item.icon:spr") icon: Sprite;
  @ncg("item.num:lab") num: Label;
  @ncg({ path: "share:but", type: "Node" }) shareButton: Node;
  @ncg({ path: "receive:but", type: "Node" }) receiveButton: Node;
  @ncg("completed") completed: Node;
  private task: TaskRow;

  override onLoad() {
    super.onLoad();
    for (const event of [GameEventType.TASK_COUNT_UPDATE, GameEventType.TASK_GETREWARD_UPDATE])
      Notifier.listen(event, this.onTask, this);
  }

  override updateView(_index: number, row: TaskRow) {
    this.task = row;
    const {
      ID,
      count,
      rewards: [itemId, itemCount],
    } = row;
    this.desc.text = GameDataTask.getTaskDesc(ID);
    this.progress.progress = count > 0 ? GameDataTask.getTaskCnt(ID) / count : 1;
    GF.setTexture(this.icon, GF.getLocalItemPath(itemId));
    this.num.text = Util.formatNumber(itemCount);
    const state = GameDataTask.getDailyTaskState(ID);
    this.shareButton.active = state === TaskState.Activated;
    this.receiveButton.active = state === TaskState.Completed;
    this.completed.active = state === TaskState.Received;
  }

  @ccg("share:but")
  onClickShare() {
    shareGame();
  }

  @ccg("receive:but")
  async onClickReceive() {
    const position = this.icon.node.worldPosition;
    showTaskReward(await claimTask(this.task.ID), position);
  }

  private onTask({ ID }: GameSimpleTask) {
    if (this.task?.ID === ID) this.updateView(0, this.task);
  }
}
