import { TIME_ONE_DAY_MSEC, TIME_ONE_HOUR_MSEC } from "#scripts/client_core/time/time_const";
import type { TableRow } from "../tables/table_rows";

type Settings = Pick<
  TableRow<"ArenaCommonData">,
  "openTime" | "closeTime" | "stopGroupTime" | "refreshListCount" | "refreshListMax"
>;

/** What the player's record says of his place in a season. */
interface Entry {
  CurrSeason: number;
  CurrGroupId: number;
}

export interface ArenaMoment {
  /** 0 is Sunday. */
  weekday: number;
  hour: number;
  /** The week's Monday as YYMMDD: so seasons are numbered. */
  season: number;
}

/** Who has no place yet waits for the next season, or for the morning. */
export type ArenaGate = "open" | "season" | "night";

/** Milliseconds, and the zone that the days go by, in hours east of UTC. */
export function arenaMoment(time: number, zone: number): ArenaMoment {
  const local = new Date(time + zone * TIME_ONE_HOUR_MSEC);
  const weekday = local.getUTCDay();
  const monday = new Date(local.getTime() - ((weekday + 6) % 7) * TIME_ONE_DAY_MSEC);
  const season = Number(monday.toISOString().slice(2, 10).replaceAll("-", ""));
  return { weekday, hour: local.getUTCHours(), season };
}

export function isPlaced({ CurrGroupId, CurrSeason }: Entry, { season }: ArenaMoment) {
  return CurrGroupId !== 0 && CurrSeason === season;
}

/** Who is in the running season may look around at any hour. */
export function arenaGate(settings: Settings, entry: Entry, now: ArenaMoment): ArenaGate {
  if (isPlaced(entry, now)) return "open";
  const { weekday, hour } = now;
  if (weekday === 0 && hour >= settings.stopGroupTime[0]) return "season";
  if (weekday === 1 && hour < settings.openTime[0]) return "season";
  return isFightingHour(settings, hour) ? "open" : "night";
}

export function isFightingHour({ openTime, closeTime }: Settings, hour: number) {
  return openTime[0] <= hour && hour < closeTime[0];
}

/** What the next opponents cost after so many refreshes today; nothing when there are no more. */
export function refreshCost({ refreshListCount, refreshListMax }: Settings, done: number) {
  return done < refreshListMax ? (refreshListCount[done] ?? refreshListCount.at(-1)) : undefined;
}

/** The row of rewards for a place from 1 on. A player without a place gets none. */
export function rewardRow<Row extends { rankEnd: number }>(rows: readonly Row[], place: number) {
  return place > 0 ? rows.find(({ rankEnd }) => place <= rankEnd) : undefined;
}
