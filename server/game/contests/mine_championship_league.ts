import { findNextLeague } from "#scripts/game_data/rules/mine_rules";
import { playerDirectory } from "../inhabitants/player_directory";
import { seededRandom } from "../inhabitants/seeded_random";
import type { Players } from "../players";
import { tables } from "../tables";
import { ChampionshipLeague, type LeagueGroup } from "./championship_league";
import type { Ranked } from "./rankings";

const DIVISION_SIZE = 50;
/** Share of their final score that inhabitants already have at the start. */
const HEAD_START_SHARE = 0.1;

const divisions = () => Object.values(tables.MineFightDanConfigData.getAll());

/** Returns the division that a rank leads to. Players who didn't dig stay in theirs. */
export const changeAfter = (division: number, rank: number) =>
  findNextLeague(divisions(), division, rank)?.row.ID ?? division;

class DigLeague extends ChampionshipLeague {
  protected override inhabitantsIn(players: Players, group: LeagueGroup): Ranked[] {
    const { season, division, begin, at } = group;
    const { RobotFirstScore = 0, RobotScoreRandom = [] } =
      tables.MineFightDanConfigData.getOne(division) ?? {};
    const [low = 0, high = 0] = RobotScoreRandom;
    const passed = (at - begin) / this.length;
    const participants = playerDirectory(players).selectInhabitants(
      DIVISION_SIZE - group.players,
      "mining championship",
      season,
      division,
    );
    return participants.map((person, index) => {
      const random = seededRandom("dig", season, person.id);
      // Give the first inhabitant of each division a fixed top score.
      const best = index === 0 ? RobotFirstScore : low + (high - low) * random();
      const score = Math.round(best * (HEAD_START_SHARE + (1 - HEAD_START_SHARE) * passed));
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
