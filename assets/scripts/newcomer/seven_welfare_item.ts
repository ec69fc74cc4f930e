import { component } from "#engine/component";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { MilestoneBarCell } from "#scripts/commons/rewards/milestone_cell";
import type { TaskRow } from "#scripts/commons/rewards/offered_tasks";
import { claim } from "#scripts/game_data/claim";
import { Jump } from "#scripts/global/definitions/jump";

/** A quest of the seven-day event. */
@component("seven_welfare_item")
export class SevenWelfareItem extends MilestoneBarCell {
  protected override claim({ ID }: TaskRow) {
    return claim("TaskGetReward", { TaskId: ID });
  }

  /**
   * Opens the screen where the quest can be completed. Closes the windows first, because quests without such
   * a screen are completed in the hall.
   */
  protected override go({ todo }: TaskRow) {
    for (const window of ["seven_welfare_window", "banner_list_window"] as const)
      ViewFactory.closeWindow(window);
    if (todo) Jump.to(todo);
  }
}
