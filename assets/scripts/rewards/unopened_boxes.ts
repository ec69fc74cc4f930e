import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { neighbour } from "#scripts/client_core/modules/business";
import type { WindowNotice } from "#scripts/client_core/modules/late_events";
import "#scripts/client_core/time/time_scheduler";
import { Possessions } from "#scripts/commons/goods/possessions";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { showRewards } from "#scripts/game_data/show_rewards";
import { GameEventType } from "#scripts/global/facts/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { drawInPeace, inTurn, showsWins } from "#scripts/global/windows/turns";
import { CONNECTION_LOST } from "#scripts/protocol/ask";
import { askOnce } from "#scripts/protocol/ask_once";
import { nextLogin } from "#scripts/protocol/ask_until_told";

/**
 * Boxes that leave a choice come into the bag closed. As soon as the player has seen what he won, he chooses: one kind
 * after the other, and for as many boxes of it as he likes, since two may be wanted for two different things.
 */
class UnopenedBoxes {
  /** How many of a kind the player had when he put the choice off. He is asked again when there are more. */
  private readonly putOff = new Map<number, number>();

  init() {
    Notifier.listen(GameEventType.WINDOW_CLOSE, this.onWindowClosed, this);
    // He has no other way to open them, so each day asks anew.
    Notifier.listen(FrameEvent.TIME_ZERO, () => this.putOff.clear(), this);
  }

  /** The kinds that wait in the bag, put off or not. */
  getAll() {
    const held = GameDataPlayer.getGamePlayer().BagManager.values();
    return held.flatMap(({ ItemId, Count }) => {
      const boxCfg = Number(Count) > 0 ? GameDataGoods.getItemOptionalBox(ItemId) : undefined;
      return boxCfg ? [{ id: ItemId, count: Number(Count), boxCfg }] : [];
    });
  }

  offerNext = () => {
    if (neighbour("GuideManager").isForceGuiding()) return;
    const next = this.getAll().find(({ id, count }) => count > (this.putOff.get(id) ?? 0));
    if (!next) return;
    const { id, count: most, boxCfg } = next;
    // Closed without a choice, the boxes stay where they are.
    this.putOff.set(id, most);
    const isOneByOne = most === 1 || GameDataGoods.getOptionBoxRewards(id).some(Possessions.isHadOnce);
    openWindow(isOneByOne ? "select_reward_window" : "open_boxes_window", {
      boxCfg,
      showGet: true,
      most,
      callback: ({ itemId, sure, count }) => {
        if (!sure) return;
        // Until they are open, they still lie in the bag.
        void this.open(id, itemId, count).finally(() => this.putOff.delete(id));
      },
    });
  };

  async open(boxId: number, itemId: number, count: number) {
    const rows = GameDataGoods.getItemOptionalBox(boxId)?.rewards ?? [];
    const chosen = rows
      .map((id) => GameDataGoods.getBoxRewardConfigData(id))
      .find((row) => row?.itemId === itemId);
    // The answer does not tell, and once it is there the player has the thing.
    const rewards = Possessions.worthOf({ itemId, count: count * (chosen?.fix ?? 1) });
    const answer = await drawInPeace(askOnce("OpenItemBox", { boxId, count, itemId }), 0);
    if (answer?.Code === 0) showRewards(Object.fromEntries(rewards.map((each) => [each.itemId, each.count])));
    // If his choice has not arrived, he is asked again.
    if (answer?.Code === CONNECTION_LOST) void nextLogin().then(() => inTurn("news", this.offerNext));
  }

  private onWindowClosed({ window }: WindowNotice) {
    if (showsWins(window.node?.name)) inTurn("news", this.offerNext);
  }
}

export const unopenedBoxes = new UnopenedBoxes();

unopenedBoxes.init();
