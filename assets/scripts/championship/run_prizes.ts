import type { PrizeSource } from "#scripts/commons/ranks/rank_prize";
import { socialScene } from "#scripts/game_data/gamedata_social";
import { RewardStatus } from "#scripts/global/definitions/game_enums";
import run_championship_rank_data from "./run_championship_rank_data";

export const runPrizes: PrizeSource = {
  title: "i18n_787",
  scene: socialScene.runChampion,
  /** Status of the player's prize. Players who haven't raced win nothing. */
  getStatus: () =>
    run_championship_rank_data.getDiamondNum() > 0
      ? run_championship_rank_data.getRewardStatus()
      : RewardStatus.UnDone,
  getPrize: (rank) => run_championship_rank_data.getChampionShipRankReward(rank),
  claim: (callback) => run_championship_rank_data.requestChampionReward(callback),
};
