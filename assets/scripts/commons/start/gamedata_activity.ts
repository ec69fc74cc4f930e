import { Notifier, reportException } from "#scripts/client_core/events/notifier";
import { type BusinessModules, bus, getFeature } from "#scripts/client_core/modules/business";
import { GameEventType } from "#scripts/global/definitions/game_event";

const MODULES_TO_START = [
  "MineRegionRankData",
  "BattlePassData",
  "run_championship_rank_data",
  "cuju_data",
  "mining_rank_data",
  "CookieFactoryData",
  "pvp_data",
  "DrawHeroWeekData",
  "CelebrationActsData",
  "UltimateAdventurerData",
  "DiamondDrawWeekData",
  "tiangong_data",
  "new_hand_accumulate_recharge_data",
  "AccumulateRechargeData",
  "ServerChallengeData",
  "FreeADsWeekData",
] as const;

/** Modules whose `initData` is called after each login. */
const MODULES_FILLED_AT_LOGIN = [
  "MineRegionRankData",
  "BattlePassData",
  "BannerListData",
  "cuju_data",
  "mining_rank_data",
  "pvp_data",
  "DrawHeroWeekData",
  "DiamondDrawWeekData",
  "CelebrationActsData",
  "tiangong_data",
  "new_hand_accumulate_recharge_data",
  "AccumulateRechargeData",
  "ServerChallengeData",
] as const;

/** Calls a function for each activity. An error in one doesn't stop the others. */
function runForEach<Name extends keyof BusinessModules>(
  names: readonly Name[],
  run: (activity: BusinessModules[Name]) => void,
) {
  for (const name of names) {
    try {
      run(getFeature(name));
    } catch (error) {
      reportException("[GameDataActivity]", `${name}:`, error);
    }
  }
}

/** Starts the activities with the game, and reloads their data after each login. */
export const GameDataActivity = {
  init() {
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, GameDataActivity.onGamePlayerInit, GameDataActivity);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, GameDataActivity.onSystemUnLock, GameDataActivity);
    runForEach(MODULES_TO_START, (activity) => activity.init());
  },

  onGamePlayerInit() {
    runForEach(MODULES_FILLED_AT_LOGIN, (activity) => activity.initData());
  },

  onSystemUnLock() {
    Notifier.trigger(GameEventType.MINE_RAND_REDDOT_UPDATE);
  },

  isRed() {
    return false;
  },
};

bus.setModule("GameDataActivity", GameDataActivity);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GameDataActivity: typeof GameDataActivity;
  }
}
