import { component } from "#engine/component";
import { BingoData } from "./bingo_data";
import { BingoRewardBase } from "./bingo_reward_base";

/** The reward for a full line. */
@component("bingo_circle_reward")
export class BingoCircleReward extends BingoRewardBase {
  protected override get state() {
    return BingoData.isCircleGot(this.target);
  }
}
