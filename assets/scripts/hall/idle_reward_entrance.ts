import { component } from "#engine/component";
import { getFeature } from "#scripts/client_core/modules/business";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { HallEntrance } from "#scripts/commons/hall/hall_entrance";

/** Opens the rewards that the gloops have won while the player was away. */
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
