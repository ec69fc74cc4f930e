import { component } from "#engine/component";
import { RewardShowWindow, type RewardsToShow } from "#scripts/global/windows/reward_show_window";

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    territory_farm_reward_show_window: RewardsToShow;
  }
}

/** Rewards of the wheel of fortune or of its animal. */
@component("territory_farm_reward_show_window")
export class TerritoryFarmRewardShowWindow extends RewardShowWindow {}
