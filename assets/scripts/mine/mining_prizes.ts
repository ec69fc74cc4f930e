import type { PrizeSource } from "#scripts/commons/ranks/rank_prize";
import { socialScene } from "#scripts/game_data/gamedata_social";
import mining_rank_data from "./mining_rank_data";

export const miningPrizes: PrizeSource = {
  title: "i18n_781",
  scene: socialScene.mineChampion,
  getStatus: () => mining_rank_data.getRewardStatus(),
  getPrize: (rank) => mining_rank_data.getChampionShipRankReward(rank),
  claim: (callback) => mining_rank_data.getReward(callback),
};
