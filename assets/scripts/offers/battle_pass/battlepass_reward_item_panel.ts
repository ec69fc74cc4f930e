import { component } from "#engine/component";
import type { Prefab } from "#engine/prefab";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import type { RewardRowState } from "./battlepass_data";
import { BattlepassRewardItem } from "./battlepass_reward_item";

/** A level: its part of the progress bar, its number, and a reward for each track. */
@component("battlepass_reward_item_panel")
export class BattlepassRewardItemPanel extends BaseComponent {
  static override readonly values = ["pfb_reward"];

  @ncg("ProgressBar:pro") progressBar: ProgressBar;
  @ncg("lv_bg.name:lab") level: Label;
  declare pfb_reward: Prefab;

  refresh(state: RewardRowState) {
    this.level.text = `${state.cfg?.Level ?? ""}`;
    this.progressBar.progress = state.pro;
    for (const track of state.claims.keys()) this.getSlot(track)?.refreshReward(track, state);
  }

  private getSlot(track: number) {
    const holder = this.node.getChildByName(`reward${track}`);
    if (holder?.children.length === 0) holder.addChild(UIUtils.instantiate(this.pfb_reward));
    return holder?.children[0].getComponent(BattlepassRewardItem);
  }
}
