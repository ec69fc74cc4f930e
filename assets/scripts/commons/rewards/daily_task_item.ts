import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { GameSimpleTask } from "#scripts/entity/task_records";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { TaskConst } from "#scripts/game_data/task_const";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { BreatheAnim } from "#scripts/global/widgets/breathe_anim";
import { openWindow } from "#scripts/global/windows/open_window";
import { SHARE_TASK, type TaskRow } from "./offered_tasks";
import { showPulsingBadge } from "./pulsing_badge";
import { shareGame } from "./share_game";
import { claimTask, claimTaskByAd, showTaskReward } from "./task_claims";

const { TaskState } = TaskConst;

const CLAIM_TEXT = "i18n_267";
const CLAIMED_TEXT = "i18n_210";

/** A daily task, with its progress, its reward, and a button that claims the reward or shares the game. */
@component("daily_task_item")
export class DailyTaskItem extends CommonTableCell {
  @ncg({ path: "normal_bg", type: "Sprite" }) normalBg: Sprite;
  @ncg("complete_bg") completeBg: Node;
  @ncg("desc:lab") descLbl: Label;
  @ncg("progress_bar:pro") progressBar: ProgressBar;
  @ncg("complete_progress_bar:pro") completeProgressBar: ProgressBar;
  @ncg("item") item: Node;
  @ncg("item.icon:spr") itemSpr: Sprite;
  @ncg("item.num:lab") itemNum: Label;
  @ncg({ path: "get_reward:but", type: Button }) getRewardBtn: Button;
  @ncg({ path: "get_reward_ad:but", type: Button }) getRewardAdBtn: Button;
  @ncg("get_reward:but.face.lbl:lab") getRewardLbl: Label;
  @ncg("get_reward_ad:but.face.lbl:lab") getRewardAdLbl: Label;
  @ncg("get_reward_ad:but.face.video") video: Node;
  @ncg("get_reward_ad:but.face.share") shareIcon: Node;
  @ncg({ path: "get_reward:but.redpoint", comp: BreatheAnim, type: BreatheAnim }) redpoint: BreatheAnim;
  @ncg("mask_bg") maskBg: Node;
  @ncg("week_task_tag") taskTagNd: Node;
  @ncg("week_task_tag.text:lab") taskTagLabel: Label;
  protected task: TaskRow | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.TASK_COUNT_UPDATE, this.onCount, this);
  }

  override updateView(_index: number, row: TaskRow) {
    this.task = row;
    this.updateTask(row);
  }

  @ccg("get_reward:but")
  async onClickGetReward() {
    const { task, rewardPosition } = this;
    if (task && GameDataTask.isClaimable(task.ID)) showTaskReward(await claimTask(task.ID), rewardPosition);
  }

  @ccg("get_reward_ad:but")
  async onClickGetRewardAd() {
    const { task, rewardPosition } = this;
    if (!task) return;
    if (this.shareIcon.active) return shareGame();
    if (!GameDataTask.isClaimable(task.ID)) return;
    if (GameDataTask.isFreeAd()) showTaskReward(await claimTaskByAd(task.ID), rewardPosition);
    else openWindow("task_daily_ad_window", { taskId: task.ID, worldPos: rewardPosition });
  }

  /**
   * Position of the reward. Read when the player taps, because the cell may have moved by the time of the
   * response.
   */
  private get rewardPosition() {
    return this.itemSpr.node.worldPosition;
  }

  private onCount({ ID }: GameSimpleTask) {
    if (this.task?.ID === ID) this.redraw();
  }

  protected redraw() {
    if (this.task) this.updateTask(this.task);
  }

  // Drawing

  private updateTask(row: TaskRow) {
    const { ID, count } = row;
    const state = GameDataTask.getDailyTaskState(ID);
    this.descLbl.text = GameDataTask.getTaskDesc(ID);
    const progress = count > 0 ? Math.min(GameDataTask.getTaskCnt(ID) / count, 1) : 1;
    this.progressBar.progress = progress;
    this.completeProgressBar.progress = progress;
    this.showReward(row);
    this.showState(state);
    this.showButtons(row, state);
    this.taskTagNd.active = Boolean(row.signI18);
    this.taskTagLabel.text = row.signI18;
  }

  protected showReward({ rewards: [itemId, count] }: TaskRow) {
    this.item.active = Boolean(itemId && count);
    if (!this.item.active) return;
    GF.setTexture(this.itemSpr, GF.getLocalItemPath(itemId));
    this.itemNum.text = Util.formatNumber(count);
  }

  private showState(state: number) {
    const isDone = state === TaskState.Completed;
    const isReceived = state === TaskState.Received;
    this.normalBg.node.active = !isDone;
    this.normalBg.frame = isReceived ? "images/kit/row_done" : "images/kit/row";
    this.completeBg.active = isDone;
    this.completeProgressBar.node.active = isDone;
    this.progressBar.node.active = !isDone;
    this.maskBg.active = isReceived;
  }

  private showButtons({ ID, typeId, advertising }: TaskRow, state: number) {
    const isDone = state === TaskState.Completed;
    const canShare = typeId === SHARE_TASK && state === TaskState.Activated;
    const isAd = Boolean(advertising) || canShare;
    this.getRewardBtn.node.active = !isAd;
    this.getRewardAdBtn.node.active = isAd;
    // After a claim, this row shows the next task. The new key makes the button ignore a hasty second tap.
    this.getRewardAdBtn.actionKey = ID;
    this.getRewardBtn.interactable = isDone;
    this.getRewardAdBtn.interactable = isDone || canShare;
    this.shareIcon.active = canShare;
    const title = state === TaskState.Received ? CLAIMED_TEXT : CLAIM_TEXT;
    this.getRewardLbl.text = title;
    this.getRewardAdLbl.text = title;
    showPulsingBadge(this.redpoint, isDone);
    const needsVideo = !GameDataTask.isFreeAd();
    this.video.active = needsVideo && !canShare;
    this.getRewardAdLbl.node.active = !needsVideo && !canShare;
  }
}
