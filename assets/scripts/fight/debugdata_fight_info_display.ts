import { Notifier } from "#scripts/client_core/events/notifier";
import { FightEventType } from "./fight_events";

/** What a gloop of the own side has done since the counting began. */
export interface GloopFigures {
  gloopId: number;
  dealt: number;
  taken: number;
  healed: number;
}

/** The figures that testers read: who dealt, took and healed how much. The fights tell them only while it is on. */
export const DebugFightInfo = {
  enableDebug: false,
  figures: new Map<number, GloopFigures>(),
  /** The last report between two players. */
  lastReport: undefined as unknown,

  /** A report is counted by itself. */
  handlePvpInfo(report: unknown) {
    DebugFightInfo.lastReport = report;
    Notifier.trigger(FightEventType.DEBUG_FIGHT_RESET);
  },

  /** Those who dealt most come first. */
  list(): GloopFigures[] {
    return [...DebugFightInfo.figures.values()].sort((a, b) => b.dealt - a.dealt);
  },
};

function add(kind: "dealt" | "taken" | "healed") {
  return ({ gloopId, value }: { gloopId: number; value: number }) => {
    const figures = DebugFightInfo.figures.get(gloopId) ?? { gloopId, dealt: 0, taken: 0, healed: 0 };
    figures[kind] += value;
    DebugFightInfo.figures.set(gloopId, figures);
  };
}

Notifier.listen(FightEventType.DEBUG_FIGHT_DAMAGE, add("dealt"), DebugFightInfo);
Notifier.listen(FightEventType.DEBUG_FIGHT_BEAR_DMG, add("taken"), DebugFightInfo);
Notifier.listen(FightEventType.DEBUG_FIGHT_RECOVER_HP, add("healed"), DebugFightInfo);
Notifier.listen(
  FightEventType.DEBUG_FIGHT_RESET,
  () => {
    DebugFightInfo.figures.clear();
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
