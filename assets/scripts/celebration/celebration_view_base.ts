import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { GameEventType } from "#scripts/global/facts/game_event";
import { GF } from "#scripts/global/facts/global_functions";
import type { Rewards } from "#scripts/global/items/reward_entry";
import { openWindow } from "#scripts/global/windows/open_window";
import type { CelebrationPart } from "./celebration_data";

/** Chosen in the place of a part, it leads out to the tasks of the day. */
export const LEAVE_FOR_TASKS = 99;

/** The page of a part of the celebration. Its root fills the room that the hub has for it. */
export class CelebrationViewBase extends BaseView {
  data: CelebrationPart;

  /** Once, as soon as the page stands in the hub. */
  initData(part: CelebrationPart) {
    this.data = part;
    this.initComplete();
  }

  /** For what the page shows first. */
  initComplete() {}

  /** The page is chosen again. */
  showView(part: CelebrationPart) {
    this.data = part;
    this.node.active = true;
    this.onShow();
  }

  onShow() {}

  hideView() {
    this.node.active = false;
  }

  /** The packs with the part's own currency. */
  onClickShop() {
    const { BeginTime, RunTime, storeID, itemID } = this.data;
    if (!GF.isOpenTimeByBeginRunTime(BeginTime, RunTime)) return GF.showTip("i18n_763");
    if (storeID) offerPacks(storeID, itemID);
  }

  /** The help pages are named after the parts. */
  onClickHelp(actType: string) {
    openWindow("welfares_help_window", { title: "i18n_281", name: actType });
  }
}

/** Sells an item in packs, and leads to how else to come by it. */
const offerPacks = (storeId: number, itemId: number) =>
  openWindow("common_shop_window", {
    storeId,
    itemId,
    taskTitle: "i18n_189",
    taskDes: "i18n_11943",
    jumpCallback: () => Notifier.trigger(GameEventType.CELE_THEME_SELECT, LEAVE_FOR_TASKS),
  });

/** The hub waits until the player has seen what he won. */
export function showCelebrationRewards(rewards: Rewards) {
  const hold = (on: boolean) => Notifier.trigger(GameEventType.CELE_SHOW_MASK, on);
  hold(true);
  openWindow("reward_show_window", { rewards, callback: () => hold(false) });
}
