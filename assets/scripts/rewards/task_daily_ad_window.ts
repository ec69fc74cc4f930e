import { component } from "#engine/component";
import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { claimTaskByAd, showTaskReward } from "#scripts/commons/rewards/task_claims";
import type { ClaimResponse } from "#scripts/commons/rewards/task_fly_anim";
import { ButtonEventInterface } from "#scripts/game_data/button_event_behavior";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { offerAdFreeCard } from "./ad_free_offer";

interface AdTask {
  taskId: number;
  /** Position from which the reward flies. */
  worldPos?: Point;
  /** Receives the response, for callers that show the reward themselves. */
  callback?: (response: ClaimResponse) => void;
}

/** Asks the player before an ad is shown for a task's reward. */
@component("task_daily_ad_window")
export class TaskDailyAdWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/ad/watch_ad_window";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg("win_node") override windowNode: Node | undefined = undefined;
  @ncg("jump") jump: Node;
  private task: AdTask;

  override onShow(task: AdTask) {
    this.task = task;
    if (!ButtonEventInterface.bActivitedFreeAD()) offerAdFreeCard(this.jump, () => this.close());
  }

  @ccg("win_node.bg.ad:but")
  async onClickAd() {
    const { taskId, worldPos, callback } = this.task;
    // Check again: a new day may have begun, or the last ad may have paid although its response was lost.
    if (!GameDataTask.isClaimable(taskId)) return this.close();
    const response = await claimTaskByAd(taskId);
    if (!response) return;
    if (worldPos) showTaskReward(response, worldPos);
    else callback?.(response);
    if (this.isAlive) this.close();
  }

  @ccg("win_node.bg.cancel:but")
  onClickCancel() {
    this.close();
  }
}
