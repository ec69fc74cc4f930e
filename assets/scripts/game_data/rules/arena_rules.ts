import { TIME_ONE_DAY_MSEC, TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import type { TableRow } from "../tables/table_rows";

/** `Corp` in a player's record of an arena fight: the player attacked. */
export const ATTACKER_CORP = 1;

/** `Corp` in a player's record of an arena fight: the player was attacked. */
export const DEFENDER_CORP = 2;

type Settings = Pick<
  TableRow<"ArenaCommonData">,
  "openTime" | "closeTime" | "stopGroupTime" | "refreshListCount" | "refreshListMax"
>;

/** The player's entry in a season, from the player's record. */
interface Entry {
  CurrSeason: number;
  CurrGroupId: number;
}

export interface ArenaMoment {
  /** 0: Sunday. */
  weekday: number;
  hour: number;
  /** The week's Monday as YYMMDD, which is the season's number. */
  season: number;
}

/** Whether the arena is open, or what a player without a group waits for: the next season, or the morning. */
export type ArenaStatus = "open" | "season" | "night";

/**
 * Returns the weekday, hour and season at a time in milliseconds. `zone` is the time zone of the arena's
 * days, in hours east of UTC.
 */
export function getArenaMoment(time: number, zone: number): ArenaMoment {
  const localDate = new Date(time + zone * TIME_ONE_HOUR_MSEC);
  const weekday = localDate.getUTCDay();
  const monday = new Date(localDate.getTime() - ((weekday + 6) % 7) * TIME_ONE_DAY_MSEC);
  const season = Number(monday.toISOString().slice(2, 10).replaceAll("-", ""));
  return { weekday, hour: localDate.getUTCHours(), season };
}

export function hasGroup({ CurrGroupId, CurrSeason }: Entry, { season }: ArenaMoment) {
  return CurrGroupId !== 0 && CurrSeason === season;
}

/** Returns whether a player can enter the arena now. Players in the running season can enter at any hour. */
export function getArenaStatus(settings: Settings, entry: Entry, now: ArenaMoment): ArenaStatus {
  if (hasGroup(entry, now)) return "open";
  const { weekday, hour } = now;
  if (weekday === 0 && hour >= settings.stopGroupTime[0]) return "season";
  if (weekday === 1 && hour < settings.openTime[0]) return "season";
  return isFightingHour(settings, hour) ? "open" : "night";
}

export function isFightingHour({ openTime, closeTime }: Settings, hour: number) {
  return openTime[0] <= hour && hour < closeTime[0];
}

/**
 * Returns the price of the next list of opponents after `refreshCount` refreshes today; undefined if there are no
 * more.
 */
export function getRefreshCost({ refreshListCount, refreshListMax }: Settings, refreshCount: number) {
  return refreshCount < refreshListMax
    ? (refreshListCount[refreshCount] ?? refreshListCount.at(-1))
    : undefined;
}

/**
 * Returns the reward row for a 1-based rank; undefined for a player without a rank. Ranks after the end of the
 * table get its last row, because players come on top of the inhabitants, who fill a league.
 */
export function findRewardRow<Row extends { rankEnd: number }>(rows: readonly Row[], rank: number) {
  return rank > 0 ? (rows.find(({ rankEnd }) => rank <= rankEnd) ?? rows.at(-1)) : undefined;
}
