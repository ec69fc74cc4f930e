import { diceOf } from "../inhabitants/dice";
import { peopleOf } from "../inhabitants/people";
import type { Players } from "../players";
import { tables } from "../tables";
import { ChampionshipLeague, type LeagueGroup } from "./championship_league";
import type { Ranked } from "./rankings";

/** Inhabitants run so often in a season; nobody waits at the start. */
const RUNS = 12;
/** The better half of a score is strength, the rest is the day. */
const STRENGTH = 0.6;

export function divisionRow(division: number) {
  const row = tables.ChampionSegmentConfigData.getOne(division);
  if (!row) throw new Error(`There is no division ${division}.`);
  return row;
}

class RunLeague extends ChampionshipLeague {
  protected override inhabitantsIn(players: Players, { season, division, begin, at }: LeagueGroup): Ranked[] {
    const { RobotNum, RobotScoreRandom } = divisionRow(division);
    const [low, high] = RobotScoreRandom;
    const chosen = peopleOf(players).some(RobotNum, "run championship", season, division);
    // Everybody grows, but the order among them stays.
    chosen.sort((a, b) => a.power - b.power);
    return chosen.map((person, place) => {
      const dice = diceOf("run", season, person.id);
      const strength = chosen.length > 1 ? place / (chosen.length - 1) : 1;
      const best = low + (high - low) * (STRENGTH * strength + (1 - STRENGTH) * dice());
      // Each has hours of his own.
      const done = ((at - begin) / this.length) * (RUNS - 1) + dice();
      const runs = Math.min(RUNS, 1 + Math.floor(done));
      const scoredAt = Math.max(begin, Math.round(at - ((done % 1) * this.length) / (RUNS - 1)));
      return { person, score: Math.round(best * (0.3 + (0.7 * runs) / RUNS)), scoredAt };
    });
  }
}

export const runLeague = new RunLeague(
  "RunChampionships",
  "runs",
  "ChampionMgr",
  tables.ChampionRewardsConfigData,
);
