import { TSUtils } from "#scripts/client_core/modules/ts_utils";
import { GameDataPlayer } from "./gamedata_player";

const DAILY_CYCLE = 1;

/** Counters that restart in every cycle. */
export const GameDataCycle = {
  /** Returns one of today's counters; undefined until something is counted. */
  getDailyCycleByType(id: number) {
    return GameDataPlayer.getGamePlayer().CycleManager.get(TSUtils.formatCycleKey(DAILY_CYCLE, id));
  },
};
