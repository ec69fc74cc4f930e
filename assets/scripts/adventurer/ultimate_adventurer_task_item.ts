import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GAEvent } from "#scripts/client_core/reports/ga_event";
import { BIlog } from "#scripts/client_core/reports/ga_log";
import { showItems } from "#scripts/commons/goods/show_items";
import { getRewards, type TaskRow } from "#scripts/commons/rewards/offered_tasks";
import type { GameSimpleTask } from "#scripts/entity/task_records";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { openWindow } from "#scripts/global/windows/open_window";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { UltimateAdventurerData } from "./ultimate_adventurer_data";

/** Kinds of tasks, as numbered in analytics reports. */
export const TaskType = { Daily: 1, Target: 2 } as const;

/** Seconds between two reward windows. */
const INTERVAL_SECONDS = 0.1;

/** A daily task. */
@component("ultimate_adventurer_task_item")
export class UltimateAdventurerTaskItem extends CommonTableCell {
  @ncg("desc:lab") desc: Label;
  @ncg("progress:lab") progress: Label;
  @ncg("bar:pro") bar: ProgressBar;
  @ncg("rewards") rewards: Node;
  @ncg("get_reward:but") claimButton: Button;
  @ncg("get_reward:but.redpoint") redpoint: Node;
  @ncg("goto:but") goButton: Button;
  @ncg("received") received: Node;
  protected readonly taskType: number = TaskType.Daily;
  protected task: TaskRow | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.TASK_COUNT_UPDATE, this.onProgress, this);
    Notifier.listen(GameEventType.TASK_GETREWARD_UPDATE, this.onClaimed, this);
  }

  override updateView(_index: number, task: TaskRow) {
    if (task !== this.task) {
      showItems(this.rewards, getRewards(task), { scale: 0.8 });
    }
    this.task = task;
    this.redraw(task);
  }

  @ccg("get_reward:but")
  async onClickClaim() {
    const { task } = this;
    if (!task || !this.redpoint.active) return;
    this.rememberClaim();
    const response = await sendRequestOnce("TaskGetReward", { TaskId: task.ID });
    if (!response?.Rewards) return;
    this.showRewards(task, response.Rewards);
    this.reportClaim();
  }

  @ccg("goto:but")
  onClickGo() {
    this.openFeature();
  }

  protected openFeature() {}

  /** Makes the window rebuild its list once the player's record has changed. */
  protected rememberClaim() {
    UltimateAdventurerData.onClickDailyTask = true;
  }

  protected canOpenFeature() {
    return false;
  }

  /** Shows the rewards of the task, then any other rewards in a second window. */
  private showRewards(task: TaskRow, grantedItems: Record<string, number>) {
    const rewards = getRewards(task);
    const extraRewards = Object.entries(grantedItems).filter(
      ([id]) => !rewards.some(({ item }) => item === Number(id)),
    );
    const showMoreRewards = () =>
      openWindow("reward_show_window", { rewards: Object.fromEntries(extraRewards) });
    const callback = () =>
      extraRewards.length > 0 && scheduler.once(extraRewards, showMoreRewards, INTERVAL_SECONDS);
    openWindow("reward_show_window", { rewards, callback });
  }

  private reportClaim() {
    BIlog.ga(GAEvent.c_adventurer_task, {
      stage: "complete",
      player_ranking: Math.max(0, UltimateAdventurerData.myRank),
      player_score: UltimateAdventurerData.myScore,
      task_type: this.taskType,
    });
  }

  private onProgress({ ID }: GameSimpleTask) {
    const isSettled = this.redpoint.active || this.received.active;
    if (this.task?.ID === ID && !isSettled) this.redraw(this.task);
  }

  /** Redraws the row, because the window only rebuilds its list for the first of several claims. */
  private onClaimed({ ID }: GameSimpleTask) {
    if (this.task?.ID === ID) this.redraw(this.task);
  }

  private redraw({ ID, count }: TaskRow) {
    const doneCount = GameDataTask.getTaskCnt(ID);
    const isReceived = GameDataTask.isTaskReceived(ID);
    const isReady = doneCount >= count && !isReceived;
    this.desc.text = GameDataTask.getTaskDesc(ID, false);
    this.progress.text = `${Math.min(doneCount, count)}/${count}`;
    this.bar.progress = count > 0 ? Math.min(1, doneCount / count) : 1;
    this.received.active = isReceived;
    this.goButton.node.active = !isReceived && !isReady && this.canOpenFeature();
    this.claimButton.node.active = !isReceived && !this.goButton.node.active;
    this.claimButton.interactable = this.redpoint.active = isReady;
  }
}
