import { component } from "#engine/component";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { MilestoneCell } from "#scripts/commons/rewards/milestone_cell";
import { SHARE_TASK, type TaskRow } from "#scripts/commons/rewards/offered_tasks";
import { shareGame } from "#scripts/commons/rewards/share_game";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { openWindow } from "#scripts/global/windows/open_window";
import { TenThousandDraw } from "./ten_thousand_draw_manager";

/** A task of the event, such as a number of summons, and the reward for it. */
@component("ten_thousand_draw_task_item")
export class TenThousandDrawTaskItem extends MilestoneCell {
  /** Claims the rewards of all completed tasks. */
  protected override claim() {
    return TenThousandDraw.requestTasksGetReward(({ Code, Rewards: rewards }) => {
      if (!Code && rewards) openWindow("reward_show_window", { rewards });
    });
  }

  protected override go({ typeId }: TaskRow) {
    if (typeId === SHARE_TASK) return shareGame();
    ViewFactory.closeWindow("ten_thousand_draw_window");
    Jump.to(JumpTarget.ShopDraw);
  }
}
