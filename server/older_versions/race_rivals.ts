import { TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { AppConst } from "#scripts/protocol/app_const";
import type { PlayerRound } from "#server/game/contests/progress_champion";
import { createSeededRandom } from "#server/game/inhabitants/seeded_random";
import { tables } from "#server/game/tables";

/** Maximum number of stages that rivals started ahead of the group's first player, or behind. */
const MAX_LEAD = 20;
/** Pace of the slowest rival, and how much faster the fastest one was, by division. */
const STAGES_PER_HOUR: Record<number, { slowest: number; range: number }> = {
  1001: { slowest: 4, range: 10 },
  1002: { slowest: 2, range: 9 },
  1003: { slowest: 0.5, range: 5 },
  1004: { slowest: 0.2, range: 0.6 },
};

const stageCount = tables.FieldStateData.findConfigsByType(AppConst.MainFieldType).length;

/**
 * Returns how far a rival in the New Server Race has come in a group from a version before 2 January 2027. These
 * rivals keep their pace, so that nobody loses their rank in the middle of a round.
 */
export function getFormerRivalProgress(
  { division, group, round, begun, from }: PlayerRound,
  id: number,
  time: number,
) {
  const random = createSeededRandom("progress", group, round, id);
  const start = begun + Math.round((2 * random() - 1) * MAX_LEAD);
  const { slowest, range } = STAGES_PER_HOUR[division];
  const secondsPerStage = TIME_ONE_HOUR_SEC / (slowest + range * random());
  const passedStages = Math.floor(Math.max(0, time - from) / secondsPerStage);
  const stageIndex = Math.min(stageCount - 1, Math.max(0, start + passedStages));
  return { stageIndex, scoredAt: Math.round(from + passedStages * secondsPerStage) };
}
