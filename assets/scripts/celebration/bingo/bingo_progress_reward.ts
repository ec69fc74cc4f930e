import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GF } from "#scripts/global/definitions/global_functions";
import { getItemRow, getTilePath } from "#scripts/global/items/item_rows";
import { openWindow } from "#scripts/global/windows/open_window";
import { showCelebrationRewards } from "../celebration_view_base";
import { BingoData, BingoRewardState } from "./bingo_data";
import { type BingoReward, BingoRewardBase } from "./bingo_reward_base";

/** Contents of a box that lets the player choose; empty for any other item. */
function getBoxChoices(itemId: number) {
  const box = ConfigLoad.BoxConfigData.getOne(itemId);
  if (box?.type !== "optional") return [];
  const rows = box.rewards.flatMap((id) => ConfigLoad.BoxRewardConfigData.getOne(id) ?? []);
  return rows.map((row) => ({ itemId: row.itemId, count: row.fix }));
}

/** The reward for a number of full lines. */
@component("bingo_progress_reward")
export class BingoProgressReward extends BingoRewardBase {
  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg("redpoint") redpoint: Node;

  protected override get state() {
    return BingoData.isProgressGot(this.target);
  }

  override initData(reward: BingoReward) {
    super.initData(reward);
    GF.setTexture(this.quality, getTilePath(getItemRow(this.itemId)?.quality));
  }

  override updateUI() {
    super.updateUI();
    this.redpoint.active = this.state === BingoRewardState.retrievable;
  }

  override onClickBtn() {
    const showGet = this.state === BingoRewardState.retrievable;
    const reward = getBoxChoices(this.itemId);
    if (reward.length > 0) {
      const callback = (index: number) => void this.claim(reward[index].itemId);
      openWindow("bingo_select_reward_window", { reward, showGet, callback });
    } else if (showGet) void this.claim();
    else super.onClickBtn();
  }

  private async claim(choice?: number) {
    if (!BingoData.inOpenTime()) return GF.showTip("i18n_763");
    const response = await BingoData.requestGetReward(this.target, choice);
    if (response && !response.Code && response.Rewards) showCelebrationRewards(response.Rewards);
  }
}
