import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import type { PartyLevel } from "#scripts/game_data/tables/event_tables";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import { PartyData } from "./party_data";
import { PartyRewardCell } from "./party_reward_cell";

const TILE = 0.7;
const [NORMAL, RECEIVED] = [0, 1];
/** Nothing follows the last level, to which its rewards could reach over. */
const LAST_X = -30;

/** A party level; what is in its box lies below. */
@component("party_level_item")
export class PartyLevelItem extends PartyRewardCell {
  @ncg("rewards") rewards: Node;

  override updateView(_place: number, level: PartyLevel) {
    const isClaimed = PartyData.rLv >= level.ID;
    this.showReward(level, level.ID, isClaimed);
    this.rewards.active = level.boxImage !== "";
    this.rewards.x = level.ID >= PartyData.config.length ? LAST_X : 0;
    RewardItemFactory.putFromParent(this.rewards);
    if (!level.boxImage) return;
    const state = isClaimed ? RECEIVED : NORMAL;
    RewardItemFactory.createItems(level.reward.split(","), { parent: this.rewards, scale: TILE, state });
  }
}
