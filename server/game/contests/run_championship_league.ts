import { getFormerRivalScores } from "#server/older_versions/championship_rivals";
import { getPlayerDirectory } from "../inhabitants/player_directory";
import { createSeededRandom } from "../inhabitants/seeded_random";
import type { Player } from "../player";
import { tables } from "../tables";
import { ChampionshipLeague, type LeagueGroup } from "./championship_league";
import type { Ranked } from "./rankings";

/**
 * Number of an inhabitant's races in a season. Each inhabitant has finished the first one when the season
 * begins.
 */
const RUN_COUNT = 12;
/** Share of an inhabitant's score that depends on strength; the rest is luck. */
const STRENGTH_SHARE = 0.6;

export function getDivisionRow(division: number) {
  const row = tables.ChampionSegmentConfigData.getOne(division);
  if (!row) throw new Error(`ChampionSegmentConfigData has no division ${division}.`);
  return row;
}

class RunLeague extends ChampionshipLeague {
  protected override getInhabitants(player: Player, group: LeagueGroup): Ranked[] {
    const { season, division, begin, at } = group;
    const { RobotNum, RobotScoreRandom } = getDivisionRow(division);
    const [minScore, maxScore] = getFormerRivalScores(player, group) ?? RobotScoreRandom;
    const participants = getPlayerDirectory(player.players).selectInhabitants(
      RobotNum,
      "run championship",
      season,
      division,
    );
    // Sort by strength: the inhabitants grow during the season, but keep this order.
    participants.sort((a, b) => a.power - b.power);
    return participants.map((person, index) => {
      const random = createSeededRandom("run", season, person.id);
      const strength = participants.length > 1 ? index / (participants.length - 1) : 1;
      const finalScore =
        minScore + (maxScore - minScore) * (STRENGTH_SHARE * strength + (1 - STRENGTH_SHARE) * random());
      // Spread the inhabitants' races over the season.
      const finishedRuns = ((at - begin) / this.seasonSeconds) * (RUN_COUNT - 1) + random();
      const runs = Math.min(RUN_COUNT, 1 + Math.floor(finishedRuns));
      const scoredAt = Math.max(
        begin,
        Math.round(at - ((finishedRuns % 1) * this.seasonSeconds) / (RUN_COUNT - 1)),
      );
      // The score rises with each race, from about a third of the final one.
      return { person, score: Math.round(finalScore * (0.3 + (0.7 * runs) / RUN_COUNT)), scoredAt };
    });
  }
}

export const runLeague = new RunLeague(
  "RunChampionships",
  "runs",
  "ChampionMgr",
  tables.ChampionRewardsConfigData,
);
