import { component } from "#engine/component";
import { getFeature } from "#scripts/client_core/modules/business";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { HallEntrance } from "#scripts/commons/hall/hall_entrance";

/** Hall button that collects the AFK Rewards and shows them. */
@component("idle_reward_entrance")
export class IdleRewardEntrance extends HallEntrance {
  override onLoad() {
    super.onLoad();
    registerGuideTargets(this, { idle_reward: () => this.node });
  }

  protected override enter() {
    getFeature("gamedata_idle_reward").getHookReward();
  }
}
