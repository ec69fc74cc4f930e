import { component } from "#engine/component";
import { RewardItem } from "#scripts/global/items/reward_item";

/** The reward for a number of spent tickets. */
@component("cuju_reward_item")
export class CuJuRewardItem extends RewardItem {}
