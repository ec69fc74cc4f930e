import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { showItems } from "#scripts/commons/goods/show_items";
import { DailyTaskItem } from "#scripts/commons/rewards/daily_task_item";
import type { TaskRow } from "#scripts/commons/rewards/offered_tasks";
import { claimTask, claimTaskByAd } from "#scripts/commons/rewards/task_claims";
import type { ClaimResponse } from "#scripts/commons/rewards/task_fly_anim";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { CeleTaskData } from "./cele_task_data";
import { showCelebrationRewards } from "./celebration_view_base";

function showClaimedRewards(response: ClaimResponse | undefined) {
  if (response?.Rewards) showCelebrationRewards(response.Rewards);
}

/** A task of the celebration. */
@component("cele_task_item")
export class CeleTaskItem extends DailyTaskItem {
  @ncg("reward") reward: Node;
  private shownTask = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.FREE_ADS_RECIEVE_CHANGE, this.redraw, this);
    // Redraw the row, because the page only rebuilds its list for the first of several claims.
    Notifier.listen(GameEventType.TASK_GETREWARD_UPDATE, this.redraw, this);
  }

  /** Shows the reward as an item whose details open with a tap. */
  protected override showReward({ ID, rewards: [item, count] }: TaskRow) {
    this.item.active = false;
    if (ID === this.shownTask) return;
    this.shownTask = ID;
    showItems(this.reward, item && count ? { item, count } : [], { scale: 0.8 });
  }

  override async onClickGetReward() {
    if (!CeleTaskData.inOpenTime()) return GF.showTip("i18n_763");
    const { task } = this;
    if (task && GameDataTask.isClaimable(task.ID)) showClaimedRewards(await claimTask(task.ID));
  }

  override async onClickGetRewardAd() {
    const { task } = this;
    if (!task || !GameDataTask.isClaimable(task.ID)) return;
    if (GameDataTask.isFreeAd()) showClaimedRewards(await claimTaskByAd(task.ID));
    else openWindow("task_daily_ad_window", { taskId: task.ID, callback: showClaimedRewards });
  }
}
