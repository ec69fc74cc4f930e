import { component } from "#engine/component";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { PartyData } from "./party_data";
import { PartyRewardList } from "./party_reward_list";

/** The rewards for each rank. */
@component("party_reward_window")
export class PartyRankRewardWindow extends PartyRewardList {
  static readonly resPath = "prefab/hall/celebration/party/party_reward_window";

  override onShow() {
    const rankRanges = ConfigLoad.PartyRankConfigData.arr;
    const ownIndex = rankRanges.findIndex(({ RankEnd }) => PartyData.self > 0 && PartyData.self <= RankEnd);
    this.showRows(rankRanges, Math.max(0, ownIndex));
  }
}
