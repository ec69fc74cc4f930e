import { getScore, QUEST_POINTS_ID } from "#server/game/events/adventurer";
import { MIN_RANKED_POINTS } from "#server/game/events/adventurer_standings";
import type { Player } from "#server/game/player";
import { findStacks } from "./find_stacks";

/** Factor by which the rivals' scores have risen: 75,000 / 20,000. */
const RIVALS_FACTOR = 3.75;

/**
 * Raises the season's quest points from versions before 2 January 2027, in which quests paid a tenth and a rank took
 * a tenth of the points. A player who had a rank keeps it, also if most of their points are from stages, which pay as
 * before.
 */
export function settle({ record, serverState: { adventure } }: Player) {
  if (!adventure || adventure.minScore !== undefined) return;
  const formerScore = adventure.final ?? getScore(record);
  const hadRank = 10 * formerScore >= MIN_RANKED_POINTS;
  adventure.minScore = hadRank ? Math.max(MIN_RANKED_POINTS, Math.round(RIVALS_FACTOR * formerScore)) : 0;
  for (const points of findStacks(record, QUEST_POINTS_ID)) points.Count *= 10;
  if (adventure.final !== undefined) adventure.final = Math.max(adventure.minScore, getScore(record));
}
