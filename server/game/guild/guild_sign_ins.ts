import { TIME_ONE_DAY_SEC, TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { getMidnightBefore, getNowInSeconds, getWeekStart } from "../days";
import { createSeededRandom } from "../inhabitants/seeded_random";
import type { Guild } from "./guild_store";

const SIGN_IN_EXP = 20;
/** Hour at which inhabitants wake up. They stay awake until midnight. */
export const WAKE_UP_HOUR = 6;
/** Share of the inhabitants who sign in on a day. */
const SIGN_IN_SHARE = 0.8;

/** Returns when an inhabitant signs in on the day that begins at `day`, or undefined if they don't. */
export function getSignInTime(id: number, day: number) {
  const random = createSeededRandom("guild sign", id, day);
  return random() < SIGN_IN_SHARE
    ? Math.round(day + TIME_ONE_HOUR_SEC * (WAKE_UP_HOUR + (24 - WAKE_UP_HOUR) * random()))
    : undefined;
}

/**
 * Returns the times of this week's sign-ins before today in a guild of inhabitants, even for days before the
 * server was first started.
 */
export function getEarlierSignIns(ids: readonly number[], today: number) {
  const times: number[] = [];
  for (let day = getWeekStart(); day < today; day += TIME_ONE_DAY_SEC)
    times.push(...ids.flatMap((id) => getSignInTime(id, day) ?? []));
  return times.sort((a, b) => a - b);
}

export function addSignIn(guild: Guild, at = getNowInSeconds()) {
  const week = getWeekStart();
  guild.signIns = [...guild.signIns.filter((time) => time >= week), at].sort((a, b) => a - b);
  guild.exp += SIGN_IN_EXP;
}

/**
 * Returns the number of sign-ins since midnight and since Monday, and the time of the first one in each span.
 */
export function countSignIns({ signIns }: Readonly<Guild>) {
  const since = (begin: number) => signIns.filter((time) => time >= begin);
  const today = since(getMidnightBefore(getNowInSeconds()));
  const week = since(getWeekStart());
  return {
    SignCountToday: today.length,
    FirstSignTimeToday: today[0] ?? 0,
    SignCountWeek: week.length,
    FirstSignTimeWeek: week[0] ?? 0,
  };
}
