import { component } from "#engine/component";
import { neighbour } from "#scripts/client_core/modules/business";
import { guideTo } from "#scripts/commons/guide/guide_to";
import { HallEntrance } from "#scripts/commons/hall/hall_entrance";

/** Opens the rewards that the gloops have won while the player was away. */
@component("idle_reward_entrance")
export class IdleRewardEntrance extends HallEntrance {
  override onLoad() {
    super.onLoad();
    guideTo(this, { idle_reward: () => this.node });
  }

  protected override enter() {
    neighbour("gamedata_idle_reward").getHookReward();
  }
}
