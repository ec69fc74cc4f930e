import { diceOf } from "../inhabitants/dice";
import { type Person, peopleOf } from "../inhabitants/people";
import type { Players } from "../players";
import { loaded } from "../tables";

/*
 * Who competes in a season of the ultimate adventurer. How far the inhabitants have come follows from the time, so
 * nothing of them is stored.
 */

export interface Adventurer {
  person: Person;
  score: number;
}

const RIVALS = 60;
/** Of the best of them, at the end. */
const HIGHEST = 20_000;
/** Half of a score is strength, the rest is zeal. */
const STRENGTH = 0.5;

/** Whoever has fewer points stands in no list. */
const RANKED_FROM = loaded.UltimateAdventurerConfigData?.[0]?.RankScoreLimit ?? 0;

/** The players of a season. */
export const listOf = (season: number) => `adventure ${season}`;

/** The best first. `progress` is the share of the season that has passed. */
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
