import type { GlobalConfigData } from "../tables/global_config_data";
import type { RankBand } from "../tables/rank_reward_tables";
import type { TableRow } from "../tables/table_rows";

/** Rows of `GlobalConfigData`. */
export const BossSetting = {
  /** Reward for the first fight of a day. */
  DailyReward: 12072,
  /** Hours at which the event opens and closes each day, such as "6,22". */
  Hours: 12074,
  /** First and last moment of the event, as dates. */
  Days: 12077,
  /** The event is closed on servers with a higher number. */
  LastServer: 12078,
} as const;

/** Stage of the boss that is fought until the server has named one. */
export const FIRST_BOSS_FIELD_ID = 360100101;

/** Returns the hours at which the event opens and closes each day. */
export function getBossHours(settings: GlobalConfigData): [first: number, last: number] {
  const [first, last] = settings.getString(BossSetting.Hours).split(",");
  return [Number.parseInt(first, 10), Number.parseInt(last, 10)];
}

/** Returns the first and last moment of the event. `parseDate` converts a date in a table. */
export function getBossPeriod(settings: GlobalConfigData, parseDate: (date: string) => number) {
  const [first, last] = settings.getString(BossSetting.Days).split(",");
  return { first: parseDate(first), last: parseDate(last) };
}

/** Returns the 1-based index of a boss, or 0 if no boss has the stage `fieldId`. */
export function getBossIndex(rows: readonly TableRow<"WorldBossOrganizeConfigData">[], fieldId: number) {
  return rows.find(({ LevelID }) => LevelID === fieldId)?.ID ?? 0;
}

/** Returns the reward band for a rank. Players without a rank get the last band. */
export function findRankBand(bands: readonly RankBand[], rank: number): RankBand | undefined {
  return rank === 0 ? bands.at(-1) : bands.find(({ min, max }) => min <= rank && rank <= max);
}
