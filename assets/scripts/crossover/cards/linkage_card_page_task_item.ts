import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { MilestoneBarCell } from "#scripts/commons/rewards/milestone_cell";
import { SHARE_TASK, type TaskRow } from "#scripts/commons/rewards/offered_tasks";
import { shareGame } from "#scripts/commons/rewards/share_game";
import { claimTask, claimTaskByAd } from "#scripts/commons/rewards/task_claims";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { showRewards } from "#scripts/game_data/show_rewards";
import { Jump } from "#scripts/global/definitions/jump";
import { openWindow } from "#scripts/global/windows/open_window";

/** A task that earns card coupons. */
@component("linkage_card_page_task_item")
export class LinkageCardPageTaskItem extends MilestoneBarCell {
  @ncg("title:lab") title: Label;

  protected override async claim({ ID, advertising }: TaskRow) {
    if (advertising && !GameDataTask.isFreeAd()) {
      const worldPos = this.rewards.worldPosition;
      return openWindow("task_daily_ad_window", { taskId: ID, worldPos });
    }
    const response = await (advertising ? claimTaskByAd(ID) : claimTask(ID));
    if (response) showRewards(response.Rewards);
  }

  protected override go({ typeId, todo }: TaskRow) {
    if (typeId === SHARE_TASK) return shareGame();
    ViewFactory.closeWindow("linkage86_window");
    Jump.to(todo);
  }

  /** Hides the button that leads to the task's feature if the task can be done anywhere. */
  protected override redraw(task: TaskRow) {
    super.redraw(task);
    this.title.text = getTitle(task.ID);
    if (!task.todo && task.typeId !== SHARE_TASK) this.goButton.active = false;
  }
}

/**
 * Returns the title of a task. It names the period, because there may be the same task for a day, a week and
 * the whole event.
 */
function getTitle(id: number) {
  const { TaskConfigData } = ConfigLoad;
  if (TaskConfigData.isLinkageCardTaskItem(id)) return "i18n_189";
  return TaskConfigData.isLinkageCardWeekTaskItem(id) ? "i18n_762" : "i18n_31660016";
}
