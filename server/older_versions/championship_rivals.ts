import type { LeagueGroup } from "#server/game/contests/championship_league";
import { getEventState } from "#server/game/events/event_times";
import type { Player } from "#server/game/player";
import { tables } from "#server/game/tables";

declare module "#server/game/player" {
  interface ServerState {
    /**
     * The season of the Rampage Championship that ran when the player first came back after the update from a version
     * before 2 January 2027; 0 for players who hadn't taken part by then.
     */
    formerRunSeason?: number;
  }
}

const [event] = tables.ActivityConfigData.getCfgsByType("RunChampionships") ?? [];

/**
 * Remembers the current season, not the player's last one. The first player to come after a season fixes the ranks of
 * all others, so all must have the same rivals, also players who have missed a season. Runs once per player.
 */
export function settle({ record, serverState }: Player) {
  serverState.formerRunSeason ??= serverState.runs ? getEventState(record, event).loopNum : 0;
}

/**
 * Returns the lowest and highest final score of the rivals in a season of the Rampage Championship from a version
 * before 2 January 2027, or undefined for a later season. These rivals keep their scores, so that nobody loses a rank
 * whose reward is still to come.
 */
export function getFormerRivalScores({ serverState }: Player, { season, division }: LeagueGroup) {
  return season <= (serverState.formerRunSeason ?? 0) ? [20 * division, 100 * division] : undefined;
}
