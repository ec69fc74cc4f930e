import { component } from "#engine/component";
import { RewardItem } from "#scripts/global/items/reward_item";

/** The reward of a milestone. */
@component("cuju_reward_item")
export class CuJuRewardItem extends RewardItem {}
