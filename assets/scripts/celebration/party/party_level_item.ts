import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { showItems } from "#scripts/commons/goods/show_items";
import type { PartyLevel } from "#scripts/game_data/tables/event_tables";
import { PartyData } from "./party_data";
import { PartyRewardCell } from "./party_reward_cell";

const TILE_SCALE = 0.7;
const NORMAL_STATE = 0;
const RECEIVED_STATE = 1;
/** The last level's rewards are moved to the left, because there is no next cell to extend into. */
const LAST_REWARDS_X = -30;

/** A party level, with the contents of its box below. */
@component("party_level_item")
export class PartyLevelItem extends PartyRewardCell {
  @ncg("rewards") rewards: Node;

  override updateView(_place: number, level: PartyLevel) {
    const isClaimed = PartyData.rLv >= level.ID;
    this.showReward(level, level.ID, isClaimed);
    this.rewards.active = level.boxImage !== "";
    this.rewards.x = level.ID >= PartyData.config.length ? LAST_REWARDS_X : 0;
    const state = isClaimed ? RECEIVED_STATE : NORMAL_STATE;
    showItems(this.rewards, level.boxImage ? level.reward.split(",") : [], { scale: TILE_SCALE, state });
  }
}
