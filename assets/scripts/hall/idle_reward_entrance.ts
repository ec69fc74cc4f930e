import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { HallEntrance } from "#scripts/commons/hall/hall_entrance";

/** Hall button that collects the AFK Rewards and shows them. */
@component("idle_reward_entrance")
export class IdleRewardEntrance extends HallEntrance {
  @ncg("inner:but.redpoint") badge: Node;

  override onLoad() {
    super.onLoad();
    registerGuideTargets(this, { idle_reward: () => this.node });
    // Update the badge every second, because the rewards grow without an event.
    this.schedule(this.updateBadge, 1);
  }

  private updateBadge() {
    this.badge.active = getFeature("gamedata_idle_reward").hasBadge();
  }

  protected override enter() {
    getFeature("gamedata_idle_reward").getHookReward();
  }
}
