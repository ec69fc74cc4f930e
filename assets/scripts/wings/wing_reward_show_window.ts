import { component } from "#engine/component";
import { TICKETS_PER_WING_DRAW } from "#scripts/game_data/rules/draw_rules";
import { RewardShowWindow, type RewardsToShow } from "#scripts/global/windows/reward_show_window";

/** All rewards of a draw, with a button to draw again. */
@component("wing_reward_show_window")
export class WingRewardShowWindow extends RewardShowWindow {
  static override readonly resPath = "prefab/hall/wing/draw/wing_reward_show_window";

  /** Converts the number of draws into tickets, because each draw costs several. */
  override onShow({ custom, ...param }: RewardsToShow = {}) {
    super.onShow({
      ...param,
      custom: custom && { ...custom, needNum: TICKETS_PER_WING_DRAW * custom.needNum },
    });
  }
}
