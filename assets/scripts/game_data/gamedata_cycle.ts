import { TSUtils } from "#scripts/client_core/modules/ts_utils";
import { GameDataPlayer } from "./gamedata_player";

const DAILY = 1;

/** The counters that begin anew with every cycle. */
export const GameDataCycle = {
  /** Nothing as long as nothing was counted today. */
  getDailyCycleByType(id: number) {
    return GameDataPlayer.getGamePlayer().CycleManager.get(TSUtils.formatCycleKey(DAILY, id));
  },
};
