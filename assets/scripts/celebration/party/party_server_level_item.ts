import { component } from "#engine/component";
import type { CakeLevel } from "#scripts/game_data/rules/party_rules";
import { PartyData } from "./party_data";
import { PartyRewardCell } from "./party_reward_cell";

/** A level of the cake that all players build. */
@component("party_server_level_item")
export class PartyServerLevelItem extends PartyRewardCell {
  override updateView(_place: number, cake: CakeLevel) {
    this.showReward(cake, cake.cakeLevel, PartyData.serverLv >= cake.ID);
  }
}
