import { component } from "#engine/component";
import { neighbour } from "#scripts/client_core/modules/business";
import { HallEntrance } from "#scripts/commons/hall/hall_entrance";

/** The way to what the gloops have won while nobody looked. */
@component("idle_reward_entrance")
export class IdleRewardEntrance extends HallEntrance {
  override onLoad() {
    super.onLoad();
    neighbour("GuideManager").registerTargetHandler("idle_reward", () => this.node, this);
  }

  protected override enter() {
    neighbour("gamedata_idle_reward").getHookReward();
  }
}
