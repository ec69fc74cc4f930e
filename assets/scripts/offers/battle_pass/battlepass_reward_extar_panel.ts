import { component } from "#engine/component";
import { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GF } from "#scripts/global/definitions/global_functions";
import { BattlePassData } from "./battlepass_data";

/** Extra reward for the experience earned after the last level. */
@component("battlepass_reward_extar_panel")
export class BattlepassRewardExtarPanel extends BaseComponent {
  @ncg("icon:spr") icon: Sprite;
  @ncg("propCount:lab") count: Label;
  @ncg("txt:lab") text: Label;
  @ncg("pro_bar:pro") progressBar: ProgressBar;
  @ncg("pro_bar:pro.pro:lab") progress: Label;
  @ncg({ path: "claim:but", type: Button }) claimButton: Button;

  refresh() {
    const { reward, curExp, maxExp, claimed, maxReward, txt } = BattlePassData.getExtraRewardData();
    if (reward.itemId) GF.setTexture(this.icon, GF.getLocalItemPath(reward.itemId));
    this.count.text = `${claimed}/${maxReward}`;
    this.text.text = txt;
    this.progressBar.progress = curExp / maxExp;
    this.progress.text = `${curExp}/${maxExp}`;
    this.claimButton.interactable = BattlePassData.isRewardExtra();
  }

  @ccg("claim:but")
  onClickClaim() {
    if (BattlePassData.isRewardExtra()) void BattlePassData.requestClaimExtraReward();
  }
}
