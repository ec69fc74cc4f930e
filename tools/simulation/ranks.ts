import { cakeGuests } from "#server/game/celebration/cake_guests";
import type { LeagueSeasons } from "#server/game/contests/championship_league";
import { rankIn } from "#server/game/contests/rankings";
import type { AutoPlayer } from "./auto_player";

/**
 * Returns the rank at the end of the last season, or 0. Seasons are so short that the current rank says
 * little.
 */
const endOf = (seasons?: LeagueSeasons) => (seasons?.past?.score ? (seasons.past.place ?? 0) : 0);

/** Returns the player's rank in each ranking, now or at its end; 0 if there is none. */
export function ranksOf(resident: AutoPlayer): Record<string, number> {
  const { serverState, players, id } = resident.player;
  const { runs, digs, worldBoss } = serverState;
  return {
    arena: Number(resident.request("ArenaRankInfo")?.CurrRanking ?? 0),
    "world boss": worldBoss?.place ?? 0,
    race: endOf(runs),
    mining: endOf(digs),
    "cake party": rankIn(cakeGuests(players), id),
    adventurer: Number(resident.request("GetAdventurerRank")?.RankIndex ?? 0),
  };
}
