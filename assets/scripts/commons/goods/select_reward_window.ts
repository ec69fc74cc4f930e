import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { getGameTables } from "#scripts/client_core/modules/game_tables";
import { GF } from "#scripts/global/definitions/global_functions";
import type { BoxRow } from "#scripts/global/items/item_rows";
import { RewardChoice } from "./reward_choice";

export interface Selection {
  boxCfg: BoxRow;
  /** Whether the player can choose. Otherwise the window only shows what is in the box. */
  showGet: boolean;
  /** Receives the chosen index and item; `itemId` is 0 if the player canceled. */
  callback?(answer: { index: number; itemId: number; sure: boolean; count: number }): void;
}

/** Lets the player choose one of the rewards in a box. */
@component("select_reward_window")
export class selectRewardWindow extends RewardChoice {
  static readonly resPath: string = "prefab/common/select_reward/select_reward_window";

  override mask = 100;

  @ncg("windowNode.close_btn") closeButton: Node;
  /** Number of boxes that are opened at the same time. */
  protected count = 1;

  override onShow({ boxCfg, showGet }: Selection) {
    this.sureButton.active = this.cancelButton.active = showGet;
    this.closeButton.active = !showGet;
    const table = getGameTables()?.BoxRewardConfigData;
    const rewards = boxCfg.rewards.flatMap((id) => {
      const row = table?.getOne(id);
      return row ? { itemId: row.itemId, count: row.fix } : [];
    });
    this.showChoices(rewards, showGet);
  }

  @ccg("windowNode.sure_btn")
  onClickSure() {
    if (!this.isShow) return;
    const { showGet, callback } = this.showParam as Selection;
    if (showGet && this.index < 0) return GF.showTip("i18n_839");
    const { index, rewards, count } = this;
    // Close first, because the callback may open the next box.
    this.close();
    if (showGet) callback?.({ index, itemId: rewards[index].itemId, sure: true, count });
  }

  @ccg(["windowNode.cancel_btn", "windowNode.close_btn"])
  onClickCancel() {
    if (!this.isShow) return;
    const { callback } = this.showParam as Selection;
    this.close();
    callback?.({ index: this.index, itemId: 0, sure: false, count: 0 });
  }
}
