import type { LeagueGroup } from "#server/game/contests/championship_league";
import type { Player } from "#server/game/player";

declare module "#server/game/player" {
  interface ServerState {
    /** The player's last season of the Rampage Championship in a version before 2 January 2027; 0 for none. */
    formerRunSeason?: number;
  }
}

/** Remembers the season in which the player was before the update. Runs once per player, and sets 0 for new ones. */
export function settle({ serverState }: Player) {
  serverState.formerRunSeason ??= serverState.runs?.now.season ?? 0;
}

/**
 * Returns the lowest and highest final score of the rivals in a season of the Rampage Championship from a version
 * before 2 January 2027, or undefined for a later season. These rivals keep their scores, so that nobody loses a rank
 * whose reward is still to come.
 */
export function getFormerRivalScores({ serverState }: Player, { season, division }: LeagueGroup) {
  return season <= (serverState.formerRunSeason ?? 0) ? [20 * division, 100 * division] : undefined;
}
