import { dayEndingAt, nextDay } from "../days";
import type { Player } from "../player";
import type { ListEntry, Players } from "../players";
import type { Face } from "./faces";
import { stepOf } from "./robots";

/*
 * How strong the inhabitants are. They stand in a row, the weakest first, and each keeps his place in it for good:
 *
 *   the crowd    spread evenly from somebody who begins today to those who play well
 *   the front    the last forty, from there to somewhat beyond the strongest player of this week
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

/** A player among others: his strength is a step of the robots' table. */
export interface Standing {
  id: number;
  step: number;
}

/** All players, by their step. */
const STEPS = "steps";
/** Those who were here last on a day. */
const onDay = (day: number) => `steps ${day}`;
/** Whoever has just begun has little to show. */
const BEGUN = 20;

/** The record knows when the last day ended on which he was here. */
export function entries({ record }: Player, { power }: Face): ListEntry[] {
  const score = stepOf(power);
  const day = dayEndingAt(record.timeManger.dailyTaskResetTime);
  return [STEPS, onDay(day)].map((list) => ({ list, score }));
}

/** Those who have something to show, the strongest first. */
export const begunPlayers = (players: Players): Standing[] =>
  players.listed(STEPS, players.countBefore(STEPS, BEGUN)).map(({ id, score }) => ({ id, step: score }));

/** A newcomer stands below the first step. */
const WEAKEST = -5;
const FRONT = 40;
/** So far ahead of the strongest player. */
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
/** Days. */
const WEEK = 7;

/** How strong whoever stands at each place is. */
export function strengthsOn(day: number, players: Players, places: number) {
  const { crowd, front } = endsOn(day, players);
  const between = (low: number, high: number, count: number) =>
    Array.from({ length: count }, (_, place) => low + ((place + 1) / count) * (high - low));
  return [...between(WEAKEST, crowd, places - FRONT), ...between(crowd, front + REACH, FRONT)];
}

function endsOn(day: number, players: Players) {
  const known = players.shared.look("row");
  if (known?.day === day) return known;
  const alone = withoutPlayers(day);
  const goal = strongestOfWeek(players);
  const start = Math.max(alone, goal ?? strongestIn(players, STEPS));
  const { crowd, front } = known ?? { crowd: start, front: start };
  const row = players.shared.open("row", () => ({ day, crowd, front }));
  row.day = day;
  // While nobody is here, everybody waits.
  if (goal !== undefined) {
    row.crowd = follow(crowd, goal, fastest(crowd));
    row.front = follow(front, goal, HASTE * fastest(front));
  }
  row.crowd = Math.max(alone, row.crowd);
  row.front = Math.max(alone, row.front);
  return row;
}

/** Fast in the first days, slowly afterwards, like a player's own growth. */
const withoutPlayers = (day: number) => Math.min(56, 16 + 12 * Math.log(1 + day));

const strongestIn = (players: Players, list: string) =>
  players.listed(list, 1)[0]?.score ?? Number.NEGATIVE_INFINITY;

/** Nothing when nobody was here. */
function strongestOfWeek(players: Players) {
  const today = dayEndingAt(nextDay());
  const days = Array.from({ length: WEEK }, (_, ago) => onDay(today - ago));
  const strongest = Math.max(...days.map((list) => strongestIn(players, list)));
  return Number.isFinite(strongest) ? strongest : undefined;
}

function follow(from: number, goal: number, most: number) {
  const lead = goal - from;
  return from + (lead > 0 ? Math.min(CATCH_UP * lead, most, MOST) : Math.max(lead, -RETREAT));
}
