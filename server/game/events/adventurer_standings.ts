import { diceOf } from "../inhabitants/dice";
import { type Person, peopleOf } from "../inhabitants/people";
import type { Players } from "../players";
import { loaded } from "../tables";

/*
 * Everybody who competes in a season of the ultimate adventurer. The inhabitants' scores are computed from
 * the time, so nothing of theirs is stored.
 */

export interface Adventurer {
  person: Person;
  score: number;
}

/** Number of inhabitants who take part. */
const RIVALS = 60;
/** The highest score that one of them can have at the end. */
const HIGHEST = 20_000;
/** Share of a score that depends on strength; the rest is zeal. */
const STRENGTH = 0.5;

/** Minimum number of points in the ranking. */
const RANKED_FROM = loaded.UltimateAdventurerConfigData?.[0]?.RankScoreLimit ?? 0;

/** Name of the list with a season's players. */
export const listOf = (season: number) => `adventure ${season}`;

/** Returns the ranking, the best first. `progress` is the share of the season that has passed. */
export function adventurerStandings(players: Players, season: number, progress: number): Adventurer[] {
  return [...peopleOf(players).listed(listOf(season)), ...inhabitantsIn(players, season, progress)]
    .filter(({ score }) => score >= RANKED_FROM)
    .sort((a, b) => b.score - a.score || a.person.id - b.person.id);
}

function inhabitantsIn(players: Players, season: number, progress: number): Adventurer[] {
  const rivals = peopleOf(players).some(RIVALS, "adventurers", season);
  rivals.sort((a, b) => a.power - b.power);
  return rivals.map((person, place) => {
    const zeal = diceOf("adventure", season, person.id)();
    const share = STRENGTH * (place / (RIVALS - 1)) + (1 - STRENGTH) * zeal;
    return { person, score: Math.round(HIGHEST * share * share * progress) };
  });
}
