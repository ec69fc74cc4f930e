import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { DrawRewardWindow } from "./draw_reward_window";
import type { DrawReward } from "./draw_rewards";
import { GameDataDraw } from "./gamedata_draw";
import { DollarCoinSpin } from "./zhtw_draw";

/**
 * The results of a draw on the summon page. After an item of orange quality or better, the game may ask the
 * player to rate it, but only once.
 */
@component("zhtw_draw_reward_window")
export class Zhtw_DrawRewardWindow extends DrawRewardWindow {
  static override readonly resPath = "prefab/hall/draw_zhtw/zhtw_draw_reward_window";

  @ncg("close_area") closeArea: Node;
  private hasOrange = false;

  override onShow(param: { rewards: readonly DrawReward[] }) {
    DollarCoinSpin.drawSwitch = true;
    super.onShow(param);
  }

  @ccg("close_area")
  onClickOutside() {
    this.onClickClose();
  }

  protected override beginReveal() {
    this.hasOrange = false;
    this.closeArea.active = false;
    super.beginReveal();
  }

  protected override onRevealed({ itemId }: DrawReward) {
    this.hasOrange ||= GameDataDraw.isItemOrange(itemId);
  }

  protected override onRevealEnd() {
    this.closeArea.active = true;
    if (this.hasOrange) getFeature("markData").popGoodWindow();
  }
}
