import { Notifier } from "#scripts/client_core/events/notifier";
import { FightEventType } from "./fight_events";

/** Statistics of a gloop on the player's side since the last reset. */
export interface GloopTotals {
  gloopId: number;
  dealt: number;
  taken: number;
  healed: number;
}

/** Damage dealt, damage taken and healing, for testers. Fights only report them while this is enabled. */
export const DebugFightInfo = {
  enableDebug: false,
  totalsByGloop: new Map<number, GloopTotals>(),
  /** Last replay from the Royal Arena. */
  lastReport: undefined as unknown,

  /**
   * Called for each replay from the Royal Arena. Resets the statistics, because each replay is counted
   * separately.
   */
  handlePvpInfo(report: unknown) {
    DebugFightInfo.lastReport = report;
    Notifier.trigger(FightEventType.DEBUG_FIGHT_RESET);
  },

  /** Statistics sorted by damage dealt, highest first. */
  getTotals(): GloopTotals[] {
    return [...DebugFightInfo.totalsByGloop.values()].sort((a, b) => b.dealt - a.dealt);
  },
};

function createListener(kind: "dealt" | "taken" | "healed") {
  return ({ gloopId, value }: { gloopId: number; value: number }) => {
    const totals = DebugFightInfo.totalsByGloop.get(gloopId) ?? { gloopId, dealt: 0, taken: 0, healed: 0 };
    totals[kind] += value;
    DebugFightInfo.totalsByGloop.set(gloopId, totals);
  };
}

Notifier.listen(FightEventType.DEBUG_FIGHT_DAMAGE, createListener("dealt"), DebugFightInfo);
Notifier.listen(FightEventType.DEBUG_FIGHT_BEAR_DMG, createListener("taken"), DebugFightInfo);
Notifier.listen(FightEventType.DEBUG_FIGHT_RECOVER_HP, createListener("healed"), DebugFightInfo);
Notifier.listen(
  FightEventType.DEBUG_FIGHT_RESET,
  () => {
    DebugFightInfo.totalsByGloop.clear();
    Notifier.trigger(FightEventType.DEBUG_REFRESH_VIEW);
  },
  DebugFightInfo,
);
Notifier.listen(
  FightEventType.DEBUG_FIGHT_CLOSE,
  () => {
    DebugFightInfo.enableDebug = false;
  },
  DebugFightInfo,
);
