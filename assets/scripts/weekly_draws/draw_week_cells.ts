import type { ComponentName } from "#engine/component";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { MilestoneCell } from "#scripts/commons/rewards/milestone_cell";
import type { TaskRow } from "#scripts/commons/rewards/offered_tasks";
import { claimTask } from "#scripts/commons/rewards/task_claims";
import type { Gift } from "#scripts/commons/shop/gifts";
import type { Product } from "#scripts/commons/shop/shop_data";
import { ShopDayItem1 } from "#scripts/commons/shop/shop_day_item1";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { openWindow } from "#scripts/global/windows/open_window";

type StoreEntry = { free: true; cfg: Gift } | { free: false; cfg: Product };

export abstract class DrawWeekTaskCell extends MilestoneCell {
  protected abstract readonly mainWindow: ComponentName;
  protected abstract readonly shopPage: number;

  protected override async claim({ ID }: TaskRow) {
    const response = await claimTask(ID);
    if (response?.Rewards) openWindow("reward_show_window", { rewards: response.Rewards });
  }

  protected override go() {
    ViewFactory.closeWindow(this.mainWindow);
    Jump.to(JumpTarget.ShopView, { pages: this.shopPage });
  }
}

/** A pack to buy, or the free one of the day. */
export class DrawWeekStoreItem extends CommonTableCell {
  override updateView(_index: number, { free, cfg }: StoreEntry) {
    const card = GF.addScriptComponent(this.node, ShopDayItem1);
    card.initUI(free ? { ...cfg, cycle_typeId: "free", displayName: cfg.name } : cfg);
  }
}
