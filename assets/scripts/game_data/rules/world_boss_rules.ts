import type { GlobalConfigData } from "../tables/global_config_data";
import type { RankBand } from "../tables/rank_reward_tables";
import type { TableRow } from "../tables/table_rows";

/** Rows of `GlobalConfigData`. */
export const BossSetting = {
  /** What the first fight of a day brings. */
  DailyReward: 12072,
  /** "6,22" */
  Hours: 12074,
  /** The event's first and last moment, as dates. */
  Days: 12077,
  LastServer: 12078,
} as const;

/** While no server has named a boss. */
export const FIRST_BOSS_FIELD = 360100101;

/** First and last hour of the day's window. */
export function bossHours(settings: GlobalConfigData): [first: number, last: number] {
  const [first, last] = settings.getString(BossSetting.Hours).split(",");
  return [Number.parseInt(first, 10), Number.parseInt(last, 10)];
}

/** The event's first and last moment; `timeOf` reads a date of the tables. */
export function bossDays(settings: GlobalConfigData, timeOf: (date: string) => number) {
  const [first, last] = settings.getString(BossSetting.Days).split(",");
  return { first: timeOf(first), last: timeOf(last) };
}

/** From 1 on; 0 for a field that no boss has. */
export function bossIndexOf(rows: readonly TableRow<"WorldBossOrganizeConfigData">[], fieldId: number) {
  return rows.find(({ LevelID }) => LevelID === fieldId)?.ID ?? 0;
}

/** Who has no place gets what the last ones get. */
export function bandAt(bands: readonly RankBand[], place: number): RankBand | undefined {
  return place === 0 ? bands.at(-1) : bands.find(({ min, max }) => min <= place && place <= max);
}
