import { ConfigData, groupRows } from "./config_data";
import { isInRankRange } from "./rank_ranges";
import type { TableRow } from "./table_rows";

/** Rewards by league, and by rank within the league. */
class LeagueRewards<Row extends { DanId: number; Ranking: string }> extends ConfigData<Row> {
  private readonly leagues = groupRows(this.rows, "DanId");

  getLeague(league: number | string): readonly Row[] {
    return this.leagues[league] ?? [];
  }

  getCfgByDuanAndRanking(league: number | string, ranking: number): Row | undefined {
    return this.getLeague(league).find(({ Ranking }) => isInRankRange(Ranking, ranking));
  }

  /**
   * Returns the reward for a 1-based rank; undefined for a player without a rank. Ranks after the end of the
   * table get its last row, because the number of players in a league isn't limited.
   */
  getReward(league: number | string, rank: number): Row | undefined {
    if (rank < 1) return undefined;
    return this.getCfgByDuanAndRanking(league, rank) ?? this.getLeague(league).at(-1);
  }

  protected override parseConfig() {
    // Needs no index by ID, because rewards are only read by league.
  }
}

export class ChampionRewardsConfigData extends LeagueRewards<TableRow<"ChampionRewardsConfigData">> {}

export class MiningRankConfigData extends LeagueRewards<TableRow<"MineFightRewardsConfigData">> {}

export interface RankBand {
  min: number;
  max: number;
  reward: string;
}

type BossRow = TableRow<"WorldBossRewardsConfigData">;
type BossIndex = 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9 | 10;

export class WorldBossRewardsConfigData extends ConfigData<BossRow> {
  /** Returns the players' rewards for a boss, numbered from 1 to 10. */
  getPlayerRewards(boss: number): RankBand[] {
    return this.getBands("SelfRank", `SelfReward_${boss as BossIndex}`);
  }

  getGuildRewards(boss: number): RankBand[] {
    return this.getBands("GuildRank", `GuildReward_${boss as BossIndex}`);
  }

  protected override parseConfig() {
    // Needs no index by ID, because rewards are only read by boss.
  }

  /**
   * Returns the reward for each band of ranks. A band ends where the next row's begins, and the last one has
   * no end. Rows without a reward have no band.
   */
  private getBands(rank: "SelfRank" | "GuildRank", reward: keyof BossRow): RankBand[] {
    const bands = this.rows.map((row, i) => {
      const next = this.rows[i + 1]?.[rank];
      return { min: row[rank], max: next ? next - 1 : Number.MAX_VALUE, reward: row[reward] as string };
    });
    return bands.filter((band) => band.reward);
  }
}
