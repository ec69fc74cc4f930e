import type { GlobalConfigData } from "../tables/global_config_data";
import type { RankBand } from "../tables/rank_reward_tables";
import type { TableRow } from "../tables/table_rows";

/** Rows of `GlobalConfigData`. */
export const BossSetting = {
  /** Reward for the first fight of a day. */
  DailyReward: 12072,
  /** First and last hour, such as "6,22". */
  Hours: 12074,
  /** First and last moment of the event, as dates. */
  Days: 12077,
  LastServer: 12078,
} as const;

/** Field of the boss that is used until a server has named one. */
export const FIRST_BOSS_FIELD = 360100101;

/** Returns the first and last hour of the daily time window. */
export function bossHours(settings: GlobalConfigData): [first: number, last: number] {
  const [first, last] = settings.getString(BossSetting.Hours).split(",");
  return [Number.parseInt(first, 10), Number.parseInt(last, 10)];
}

/** Returns the first and last moment of the event. `timeOf` converts a date in a table. */
export function bossDays(settings: GlobalConfigData, timeOf: (date: string) => number) {
  const [first, last] = settings.getString(BossSetting.Days).split(",");
  return { first: timeOf(first), last: timeOf(last) };
}

/** Returns the 1-based index of a boss, or 0 if no boss has this field. */
export function bossIndexOf(rows: readonly TableRow<"WorldBossOrganizeConfigData">[], fieldId: number) {
  return rows.find(({ LevelID }) => LevelID === fieldId)?.ID ?? 0;
}

/** Returns the reward band for a rank. Players without a rank get the last band. */
export function bandAt(bands: readonly RankBand[], rank: number): RankBand | undefined {
  return rank === 0 ? bands.at(-1) : bands.find(({ min, max }) => min <= rank && rank <= max);
}
