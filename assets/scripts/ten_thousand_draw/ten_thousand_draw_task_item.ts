import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/node_decorator";
import { Notifier } from "#scripts/client_core/notifier";
import { ViewFactory } from "#scripts/client_core/view_factory";
import type { GameSimpleTask } from "#scripts/entity/task_records";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { TaskConst } from "#scripts/game_data/task_const";
import { CommonTableCell } from "#scripts/global/common_table_cell";
import { GameEventType } from "#scripts/global/game_event";
import { Jump, JumpTarget } from "#scripts/global/jump";
import { openWindow } from "#scripts/global/open_window";
import { RewardItemFactory } from "#scripts/global/reward_item_factory";
import type { TaskRow } from "#scripts/rewards/offered_tasks";
import { SHARE_GAME } from "#scripts/rewards/offered_tasks";
import { shareGame } from "#scripts/rewards/share_game";
import { TenThousandDraw } from "./ten_thousand_draw_manager";

const { Completed, Activated, Received } = TaskConst.TaskState;

/** So many summons, and what they are worth. */
@component("ten_thousand_draw_task_item")
export class TenThousandDrawTaskItem extends CommonTableCell {
  @ncg("normal_bg") normal: Node;
  @ncg("complete_bg") complete: Node;
  @ncg("desc:lab") desc: Label;
  @ncg("progress:lab") progress: Label;
  @ncg("rewards") rewards: Node;
  @ncg({ path: "get_reward:but", type: "Node" }) claimButton: Node;
  @ncg({ path: "goto:but", type: "Node" }) goButton: Node;
  @ncg("received") received: Node;
  private task: TaskRow | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.TASK_COUNT_UPDATE, this.onCount, this);
  }

  override updateView(_index: number, task: TaskRow) {
    const isSame = task === this.task;
    this.task = task;
    this.redraw();
    if (isSame) return;
    RewardItemFactory.putFromParent(this.rewards);
    const data = pairsOf(task.rewards).map(([item, count]) => `${item}:${count}`);
    RewardItemFactory.createItems(data, { parent: this.rewards, scale: 0.72 });
  }

  /** All that is ready comes at once. */
  @ccg("get_reward:but")
  onClickClaim() {
    void TenThousandDraw.requestTasksGetReward(({ Code, Rewards: rewards }) => {
      if (!Code && rewards) openWindow("reward_show_window", { rewards });
    });
  }

  @ccg("goto:but")
  onClickGo() {
    if (this.task?.typeId === SHARE_GAME) return shareGame();
    ViewFactory.closeWindow("ten_thousand_draw_window");
    Jump.to(JumpTarget.ShopDraw);
  }

  private onCount({ ID }: GameSimpleTask) {
    if (this.task?.ID === ID) this.redraw();
  }

  private redraw() {
    if (!this.task) return;
    const { ID, count } = this.task;
    const state = TenThousandDraw.getTaskState(ID);
    this.desc.text = GameDataTask.getTaskDesc(ID, false);
    this.progress.text = `${Math.min(GameDataTask.getTaskCnt(ID), count)}/${count}`;
    this.normal.active = state !== Completed;
    this.complete.active = state === Completed;
    this.claimButton.active = state === Completed;
    this.goButton.active = state === Activated;
    this.received.active = state === Received;
  }
}

function pairsOf(flat: readonly number[]): [item: number, count: number][] {
  return flat.flatMap((item, i) => (i % 2 === 0 ? [[item, flat[i + 1]]] : []));
}
