import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { Rewards } from "#scripts/global/items/reward_entry";
import { openWindow } from "#scripts/global/windows/open_window";
import type { CelebrationPart } from "./celebration_data";

/**
 * Index that stands for the daily tasks instead of a part of the celebration. Selecting it opens the tasks,
 * and closes the celebration's window.
 */
export const TASKS_INDEX = 99;

/**
 * Base of the pages in the celebration's main window. The page's root node fills the space that the window
 * provides.
 */
export class CelebrationViewBase extends BaseView {
  data: CelebrationPart;

  /** Called once, when the page was added to the window. */
  initData(part: CelebrationPart) {
    this.data = part;
    this.initComplete();
  }

  /** Override this to fill the page for the first time. */
  initComplete() {}

  /** Called when the page is selected again. */
  showView(part: CelebrationPart) {
    this.data = part;
    this.node.active = true;
    this.onShow();
  }

  onShow() {}

  hideView() {
    this.node.active = false;
  }

  /** Opens the shop with the part's own currency. */
  onClickShop() {
    const { BeginTime, RunTime, storeID, itemID } = this.data;
    if (!GF.isOpenTimeByBeginRunTime(BeginTime, RunTime)) return GF.showTip("i18n_763");
    if (storeID) openPackShop(storeID, itemID);
  }

  /** Opens the part's help page, which is named after its `ActType`. */
  onClickHelp(actType: string) {
    openWindow("welfares_help_window", { title: "i18n_281", name: actType });
  }
}

/** Opens a shop with packs of an item, and tells the player how else to get it. */
const openPackShop = (storeId: number, itemId: number) =>
  openWindow("common_shop_window", {
    storeId,
    itemId,
    taskTitle: "i18n_189",
    taskDes: "i18n_11943",
    jumpCallback: () => Notifier.trigger(GameEventType.CELE_THEME_SELECT, TASKS_INDEX),
  });

/** Shows rewards. Blocks the input of the celebration's main window until the player has closed them. */
export function showCelebrationRewards(rewards: Rewards) {
  const setInputBlocked = (isBlocked: boolean) => Notifier.trigger(GameEventType.CELE_SHOW_MASK, isBlocked);
  setInputBlocked(true);
  openWindow("reward_show_window", { rewards, callback: () => setInputBlocked(false) });
}
