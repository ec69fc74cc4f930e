import { component } from "#engine/component";
import { RewardShowWindow, type RewardsToShow } from "#scripts/global/windows/reward_show_window";
import { TICKETS_A_DRAW } from "./wing_draw_window";

/** All that a draw has brought, and a button for another one. */
@component("wing_reward_show_window")
export class WingRewardShowWindow extends RewardShowWindow {
  static override readonly resPath = "prefab/hall/wing/draw/wing_reward_show_window";

  /** It is asked for in draws, and each of them costs several tickets. */
  override onShow({ custom, ...param }: RewardsToShow = {}) {
    super.onShow({ ...param, custom: custom && { ...custom, needNum: TICKETS_A_DRAW * custom.needNum } });
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    wing_reward_show_window: RewardsToShow | undefined;
  }
}
