import { TIME_ONE_DAY_MSEC } from "#scripts/client_core/time/time_const";
import { nextDay, resetNear } from "../days";
import type { Players } from "../players";
import type { SharedBook } from "../shared_book";
import type { Standing } from "./looks";

/*
 * How strong the inhabitants are. They stand in a row, the weakest first, and each keeps his place in it for good:
 *
 *   the crowd    spread evenly from somebody who begins today to those who play well
 *   the front    the last forty, around the strongest player of this week
 *
 * So whoever comes finds his equals, however strong he is, and takes them from nobody. Those who try the game and leave
 * change nothing; a player who leaps ahead, returns or stays away moves the end of the row, day by day.
 *
 * All strengths are steps of the robots' table, which goes on at both ends.
 */

declare module "../shared_book" {
  interface SharedSlots {
    /** Where crowd and front end. It changes once a day, so that everybody stays who he is until the evening. */
    row: { day: number; crowd: number; front: number };
  }
}

/** A newcomer stands below the first step. */
const WEAKEST = -5;
const FRONT = 40;
/** From so far behind the strongest player to so far ahead of him. */
const REACH = 14;

/** So much of a player's lead they make up for in a day. */
const CATCH_UP = 0.7;
/**
 * But the crowd grows no faster than people who play well, so that nobody's equals run away with somebody else: nine
 * steps a day at step 50, three at step 135, one at step 217. The front may grow at twice the pace: whoever makes a leap
 * enjoys it for some days.
 */
const fastest = (step: number) => 18 * Math.exp(-step / 75);
const MOST = 12;
const HASTE = 2;
/** When the strongest player stays away, the others wait for those who are left. */
const RETREAT = 1;
const WEEK = 7 * TIME_ONE_DAY_MSEC;

/** How strong whoever stands at each place is. */
export function strengthsOn(
  day: number,
  { shared }: Players,
  standings: readonly Standing[],
  places: number,
) {
  const { crowd, front } = endsOn(day, shared, standings);
  const between = (low: number, high: number, count: number) =>
    Array.from({ length: count }, (_, place) => low + ((place + 1) / count) * (high - low));
  return [
    ...between(WEAKEST, crowd, places - FRONT),
    ...between(Math.max(crowd, front - REACH), front + REACH, FRONT),
  ];
}

function endsOn(day: number, shared: SharedBook, players: readonly Standing[]) {
  const known = shared.look("row");
  if (known?.day === day) return known;
  const alone = withoutPlayers(day);
  const here = players.filter(wasHereLately);
  const start = Math.max(alone, strongestOf(here.length > 0 ? here : players));
  const { crowd, front } = known ?? { crowd: start, front: start };
  const row = shared.open("row", () => ({ day, crowd, front }));
  row.day = day;
  // While nobody is here, everybody waits.
  if (here.length > 0) {
    const goal = strongestOf(here);
    row.crowd = follow(crowd, goal, fastest(crowd));
    row.front = follow(front, goal, HASTE * fastest(front));
  }
  row.crowd = Math.max(alone, row.crowd);
  row.front = Math.max(alone, row.front);
  return row;
}

/** Fast in the first days, slowly afterwards, like a player's own growth. */
const withoutPlayers = (day: number) => Math.min(56, 16 + 12 * Math.log(1 + day));

const strongestOf = (players: readonly Standing[]) => Math.max(...players.map(({ step }) => step));

/** The record knows when the last day ended on which he was here. */
const wasHereLately = ({ record }: Standing) =>
  nextDay() - resetNear(record.timeManger.dailyTaskResetTime) < WEEK;

function follow(from: number, goal: number, most: number) {
  const lead = goal - from;
  return from + (lead > 0 ? Math.min(CATCH_UP * lead, most, MOST) : Math.max(lead, -RETREAT));
}
