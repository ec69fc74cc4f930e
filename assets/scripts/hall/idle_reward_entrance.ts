import { component } from "#engine/component";
import { HallEntrance } from "./hall_entrance";
import { idleRewards } from "./neighbours";

/** The way to what the gloops have won while nobody looked. */
@component("idle_reward_entrance")
export class IdleRewardEntrance extends HallEntrance {
  protected override readonly window = "idle_reward_window";

  protected override isOpen() {
    return idleRewards() !== undefined;
  }

  protected override enter() {
    idleRewards()?.getHookReward();
  }
}
