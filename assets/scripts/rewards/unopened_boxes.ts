import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import type { WindowNotice } from "#scripts/client_core/modules/late_bound_events";
import "#scripts/client_core/time/time_scheduler";
import { Possessions } from "#scripts/commons/goods/possessions";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { showRewards } from "#scripts/game_data/show_rewards";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { holdPopupsDuring, isRewardWindow, queuePopup } from "#scripts/global/windows/popup_queue";
import { CONNECTION_LOST } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { waitForLogin } from "#scripts/protocol/send_request_with_retry";

/**
 * Opens boxes from which the player picks an item. They are put into the bag unopened. After the window with
 * the rewards has closed, another window asks what to take, for one type of box at a time. The choice may
 * apply to only some of these boxes, because the player may want different items from them.
 */
class UnopenedBoxes {
  /**
   * Number of boxes when the player postponed the choice, by box ID. With more boxes, the player is asked
   * again.
   */
  private readonly postponedCounts = new Map<number, number>();

  init() {
    Notifier.listen(GameEventType.WINDOW_CLOSE, this.onWindowClosed, this);
    // There is no other way to open the boxes, so ask again each day.
    Notifier.listen(FrameEvent.TIME_ZERO, () => this.postponedCounts.clear(), this);
  }

  /** All unopened boxes in the bag, by type, including postponed ones. */
  getAll() {
    const bagItems = GameDataPlayer.getGamePlayer().BagManager.values();
    return bagItems.flatMap(({ ItemId, Count }) => {
      const boxCfg = Number(Count) > 0 ? GameDataGoods.getItemOptionalBox(ItemId) : undefined;
      return boxCfg ? [{ id: ItemId, count: Number(Count), boxCfg }] : [];
    });
  }

  offerNextBox = () => {
    if (getFeature("GuideManager").isForceGuiding()) return;
    const next = this.getAll().find(({ id, count }) => count > (this.postponedCounts.get(id) ?? 0));
    if (!next) return;
    const { id, count: maxCount, boxCfg } = next;
    // Mark the choice as postponed, in case the player closes the window without one.
    this.postponedCounts.set(id, maxCount);
    const isOneByOne = maxCount === 1 || GameDataGoods.getOptionBoxRewards(id).some(Possessions.isUnique);
    openWindow(isOneByOne ? "select_reward_window" : "open_boxes_window", {
      boxCfg,
      showGet: true,
      maxCount,
      callback: ({ itemId, sure, count }) => {
        if (!sure) {
          GF.showTip("i18n_12455");
          return;
        }
        // Keep the choice postponed until the server has opened the boxes, because they are still in the bag.
        void this.open(id, itemId, count).finally(() => this.postponedCounts.delete(id));
      },
    });
  };

  async open(boxId: number, itemId: number, count: number) {
    const rows = GameDataGoods.getItemOptionalBox(boxId)?.rewards ?? [];
    const chosenRow = rows
      .map((id) => GameDataGoods.getBoxRewardConfigData(id))
      .find((row) => row?.itemId === itemId);
    // Calculated in advance: the response doesn't contain the rewards, and by then the player already owns
    // the item.
    const rewards = Possessions.getActualReward({ itemId, count: count * (chosenRow?.fix ?? 1) });
    const response = await holdPopupsDuring(sendRequestOnce("OpenItemBox", { boxId, count, itemId }), 0);
    if (response?.Code === 0)
      showRewards(Object.fromEntries(rewards.map((each) => [each.itemId, each.count])));
    // If the choice didn't reach the server, the player is asked again.
    if (response?.Code === CONNECTION_LOST)
      void waitForLogin().then(() => queuePopup("news", this.offerNextBox));
  }

  private onWindowClosed({ window }: WindowNotice) {
    if (isRewardWindow(window.node?.name)) queuePopup("news", this.offerNextBox);
  }
}

export const unopenedBoxes = new UnopenedBoxes();

unopenedBoxes.init();
