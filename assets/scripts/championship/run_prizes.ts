import type { PrizeDesk } from "#scripts/commons/ranks/rank_prize";
import { socialScene } from "#scripts/game_data/gamedata_social";
import run_championship_rank_data from "./run_championship_rank_data";

export const runPrizes: PrizeDesk = {
  title: "i18n_787",
  scene: socialScene.runChampion,
  status: () => run_championship_rank_data.getRewardStatus(),
  prizeOf: (rank) => run_championship_rank_data.getChampionShipRankReward(rank),
  claim: (callback) => run_championship_rank_data.requestChampionReward(callback),
};
