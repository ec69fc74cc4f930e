import { getPlayerDirectory, type Person } from "../inhabitants/player_directory";
import { createSeededRandom } from "../inhabitants/seeded_random";
import type { Players } from "../players";
import { loadedTables } from "../tables";

/*
 * The competitors in a season of the ultimate adventurer event. The inhabitants' scores are calculated from
 * the time, so they aren't stored.
 */

export interface Adventurer {
  person: Person;
  score: number;
}

/** Number of inhabitants who take part. */
const RIVAL_COUNT = 60;
/** Maximum final score of an inhabitant. */
const MAX_SCORE = 75_000;
/** Share of an inhabitant's score that depends on strength; the rest is random. */
const STRENGTH_SHARE = 0.5;

/** Points that a player needs for a rank. */
export const MIN_RANKED_POINTS = loadedTables.UltimateAdventurerConfigData?.[0]?.RankScoreLimit ?? 0;

/** Returns the name of the list with a season's players. */
export const getListName = (season: number) => `adventure ${season}`;

/** Returns the ranking, the best first. `progress` is the share of the season that has passed. */
export function getAdventurerStandings(players: Players, season: number, progress: number): Adventurer[] {
  return [
    ...getPlayerDirectory(players).getListedPeople(getListName(season)),
    ...getInhabitants(players, season, progress),
  ]
    .filter(({ score }) => score >= MIN_RANKED_POINTS)
    .sort((a, b) => b.score - a.score || a.person.id - b.person.id);
}

function getInhabitants(players: Players, season: number, progress: number): Adventurer[] {
  const rivals = getPlayerDirectory(players).selectInhabitants(RIVAL_COUNT, "adventurers", season);
  rivals.sort((a, b) => a.power - b.power);
  return rivals.map((person, index) => {
    const luck = createSeededRandom("adventure", season, person.id)();
    const strength = STRENGTH_SHARE * (index / (RIVAL_COUNT - 1)) + (1 - STRENGTH_SHARE) * luck;
    return { person, score: Math.round(MAX_SCORE * strength * strength * progress) };
  });
}
