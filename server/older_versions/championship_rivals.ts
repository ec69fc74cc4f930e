import type { LeagueGroup } from "#server/game/contests/championship_league";
import { getEventState } from "#server/game/events/event_times";
import type { Player } from "#server/game/player";
import { tables } from "#server/game/tables";

/**
 * Key in the collection "world". Its value is the season of the Rampage Championship in which the host updated from a
 * version before 2 January 2027.
 */
export const FORMER_SEASON_KEY = "formerRunSeason";

const [event] = tables.ActivityConfigData.getCfgsByType("RunChampionships") ?? [];

/**
 * Remembers the season in which the first player comes after the update. All players share it, because the first one to
 * come after a season fixes the ranks of all others, so all must have the same rivals. On a new server, this changes
 * nothing: all players begin in division 1, whose rivals score as before.
 */
export function settle({ record, players }: Player) {
  const world = players.shared.getCollection("world");
  if (world.read(FORMER_SEASON_KEY) === undefined)
    world.put(FORMER_SEASON_KEY, getEventState(record, event).loopNum);
}

/**
 * Returns the lowest and highest final score of the rivals in a season of the Rampage Championship from a version
 * before 2 January 2027, or undefined for a later season. These rivals keep their scores, so that nobody loses a rank
 * whose reward is still to come.
 */
export function getFormerRivalScores({ players }: Player, { season, division }: LeagueGroup) {
  const formerSeason = players.shared.getCollection("world").read(FORMER_SEASON_KEY) ?? 0;
  return season <= formerSeason ? [20 * division, 100 * division] : undefined;
}
