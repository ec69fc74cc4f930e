import { cakeGuests } from "#server/game/celebration/cake_guests";
import { placeIn } from "#server/game/contests/championship_league";
import { digLeague } from "#server/game/contests/mine_championship_league";
import { runLeague } from "#server/game/contests/run_championship_league";
import type { Resident } from "./resident";

/** Where he stands in each ranking; 0 where there is none, or he is not in it. */
export function placesOf(resident: Resident): Record<string, number> {
  const { player } = resident;
  const { notes, players, id } = player;
  const { runs, digs, worldBoss } = notes;
  return {
    arena: Number(resident.ask("ArenaRankInfo")?.CurrRanking ?? 0),
    "world boss": worldBoss?.place ?? 0,
    race: runs?.now.score ? placeIn(runLeague.standings(player, runs.now), id) : 0,
    mining: digs?.now.score ? placeIn(digLeague.standings(player, digs.now), id) : 0,
    "cake party": placeIn(cakeGuests(players), id),
    adventurer: Number(resident.ask("GetAdventurerRank")?.RankIndex ?? 0),
  };
}
