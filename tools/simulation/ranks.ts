import { getCakeGuests } from "#server/game/celebration/cake_guests";
import type { LeagueSeasons } from "#server/game/contests/championship_league";
import { getRank } from "#server/game/contests/rankings";
import type { AutoPlayer } from "./auto_player";

/**
 * Returns the rank at the end of the last season, or 0. Seasons are so short that the current rank says
 * little.
 */
const getFinalRank = (seasons?: LeagueSeasons) => (seasons?.past?.score ? (seasons.past.place ?? 0) : 0);

/**
 * Returns the player's rank in each ranking, or 0 without one. For championships, this is the final rank of
 * the last season.
 */
export function getRanks(me: AutoPlayer): Record<string, number> {
  const { serverState, players, id } = me.player;
  const { runs, digs, worldBoss } = serverState;
  return {
    arena: Number(me.request("ArenaRankInfo")?.CurrRanking ?? 0),
    "world boss": worldBoss?.place ?? 0,
    race: getFinalRank(runs),
    mining: getFinalRank(digs),
    "cake party": getRank(getCakeGuests(players), id),
    adventurer: Number(me.request("GetAdventurerRank")?.RankIndex ?? 0),
  };
}
