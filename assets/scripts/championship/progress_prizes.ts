import type { PrizeSource } from "#scripts/commons/ranks/rank_prize";
import { socialScene } from "#scripts/game_data/gamedata_social";
import { ServerChallengeData } from "./server_challenge_data";

export const progressPrizes: PrizeSource = {
  title: "i18n_781",
  scene: socialScene.mineChampion,
  getStatus: () => ServerChallengeData.getSelfRewardStatus(),
  getPrize: (rank) => ServerChallengeData.getRankReward(ServerChallengeData.currentStage, rank),
  claim: (callback) => ServerChallengeData.reqGetReward(callback),
};
