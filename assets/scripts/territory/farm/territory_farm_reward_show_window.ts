import { component } from "#engine/component";
import { RewardShowWindow } from "#scripts/global/windows/reward_show_window";

/** Rewards of the wheel of fortune or of its animal. */
@component("territory_farm_reward_show_window")
export class TerritoryFarmRewardShowWindow extends RewardShowWindow {}
