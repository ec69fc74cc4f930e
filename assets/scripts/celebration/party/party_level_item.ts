import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { showItems } from "#scripts/commons/goods/show_items";
import type { PartyLevel } from "#scripts/game_data/tables/event_tables";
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
    const state = isClaimed ? RECEIVED : NORMAL;
    showItems(this.rewards, level.boxImage ? level.reward.split(",") : [], { scale: TILE, state });
  }
}
