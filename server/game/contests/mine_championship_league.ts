import { findNextLeague } from "#scripts/game_data/rules/mine_rules";
import { getPlayerDirectory } from "../inhabitants/player_directory";
import { createSeededRandom } from "../inhabitants/seeded_random";
import type { Player } from "../player";
import { tables } from "../tables";
import { ChampionshipLeague, type LeagueGroup } from "./championship_league";
import type { Ranked } from "./rankings";

const DIVISION_SIZE = 50;
/** Share of their final score that inhabitants already have at the start. */
const HEAD_START_SHARE = 0.1;

const getDivisions = () => Object.values(tables.MineFightDanConfigData.getAll());

/** Returns the division that a rank leads to. Players who didn't dig stay in theirs. */
export const getNextDivision = (division: number, rank: number) =>
  findNextLeague(getDivisions(), division, rank)?.row.ID ?? division;

class DigLeague extends ChampionshipLeague {
  protected override getInhabitants({ players }: Player, group: LeagueGroup): Ranked[] {
    const { season, division, begin, at } = group;
    const { RobotFirstScore = 0, RobotScoreRandom = [] } =
      tables.MineFightDanConfigData.getOne(division) ?? {};
    const [minScore = 0, maxScore = 0] = RobotScoreRandom;
    const passedShare = (at - begin) / this.seasonSeconds;
    const participants = getPlayerDirectory(players).selectInhabitants(
      DIVISION_SIZE - group.playerCount,
      "mining championship",
      season,
      division,
    );
    return participants.map((person, index) => {
      const random = createSeededRandom("dig", season, person.id);
      // Give the first inhabitant of each division a fixed top score.
      const finalScore = index === 0 ? RobotFirstScore : minScore + (maxScore - minScore) * random();
      const score = Math.round(finalScore * (HEAD_START_SHARE + (1 - HEAD_START_SHARE) * passedShare));
      return { person, score, scoredAt: begin };
    });
  }
}

export const digLeague = new DigLeague(
  "MineChampionships",
  "digs",
  "MineChampionMgr",
  tables.MineFightRewardsConfigData,
);
