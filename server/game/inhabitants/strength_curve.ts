import { getDayEnd, getDayNumber } from "../days";
import type { Player } from "../player";
import type { ListEntry, Players } from "../players";
import type { PlayerSummary } from "./player_summary";
import { getStep } from "./robots";

/*
 * Strengths of the inhabitants. They are sorted from the weakest to the strongest, and each keeps their rank
 * forever:
 *
 * - the crowd is spread evenly from beginners to good players,
 * - the front, the last forty, continues from there to above this week's strongest player.
 *
 * So all players find opponents of their own strength, without taking them away from others. Players who only
 * try the game don't change the strengths. A player who leaps ahead, returns or stays away moves the upper
 * end, day by day.
 *
 * All strengths are steps of the robots' table, which continues beyond both ends.
 */

declare module "../shared_store" {
  interface SharedValues {
    /**
     * Steps at which the crowd and the front end. They change once a day, so all strengths stay the same
     * until then.
     */
    row: { day: number; crowd: number; front: number };
  }
}

/** A player and their strength, as a step of the robots' table. */
export interface PlayerStep {
  id: number;
  step: number;
}

/** List of all players, by their step. */
const STEPS_LIST = "steps";
/** Returns the name of the list with the players who were last here on this day. */
const getDayListName = (day: number) => `steps ${day}`;
/** Players below this step are beginners, and own little. */
const BEGINNER_STEP = 20;

/**
 * Returns the player's entries in the lists. The record's next reset shows on which day the player was last
 * here.
 */
export function entries({ record }: Player, { power }: PlayerSummary): ListEntry[] {
  const score = getStep(power);
  const day = getDayNumber(record.timeManger.dailyTaskResetTime);
  return [STEPS_LIST, getDayListName(day)].map((list) => ({ list, score }));
}

/** Returns the players above the beginners, the strongest first. */
export const getActivePlayers = (players: Players): PlayerStep[] =>
  players
    .getEntries(STEPS_LIST, players.countBefore(STEPS_LIST, BEGINNER_STEP))
    .map(({ id, score }) => ({ id, step: score }));

/** Step of the weakest inhabitant. It is lower than the table's first step, at which new players start. */
const MIN_STEP = -5;
/** Number of inhabitants in the front. */
const FRONT_SIZE = 40;
/** Number of steps by which the front exceeds the strongest player. */
const FRONT_LEAD = 14;

/** Share of a player's lead that the inhabitants make up for in a day. */
const CATCH_UP_SHARE = 0.7;
/**
 * Returns the maximum number of steps that the crowd grows in a day. This is the pace of good players: nine
 * steps at step 50, three at step 135, one at step 217. So one player's leap doesn't take away another's
 * equal opponents. The front may grow `FRONT_SPEED_FACTOR` times as fast: a player who leaps ahead still
 * enjoys it for some days.
 */
const getMaxDailySteps = (step: number) => 18 * Math.exp(-step / 75);
/** Maximum number of steps per day for crowd and front, at any strength. */
const MAX_DAILY_STEPS = 12;
const FRONT_SPEED_FACTOR = 2;
/** Maximum number of steps that crowd and front fall back in a day if the strongest player stays away. */
const MAX_DAILY_STEPS_BACK = 1;
/** Number of days for which players count after their last visit. */
const ACTIVE_DAYS = 7;

/** Returns the strengths of all inhabitants, the weakest first. */
export function getInhabitantSteps(day: number, players: Players, inhabitantCount: number) {
  const { crowd, front } = updateEnds(day, players);
  const interpolate = (low: number, high: number, count: number) =>
    Array.from({ length: count }, (_, index) => low + ((index + 1) / count) * (high - low));
  return [
    ...interpolate(MIN_STEP, crowd, inhabitantCount - FRONT_SIZE),
    ...interpolate(crowd, front + FRONT_LEAD, FRONT_SIZE),
  ];
}

function updateEnds(day: number, players: Players) {
  const storedRow = players.shared.read("row");
  if (storedRow?.day === day) return storedRow;
  const minimum = getMinimumEnd(day);
  const goal = findStrongestStepOfWeek(players);
  const start = Math.max(minimum, goal ?? findStrongestStep(players, STEPS_LIST));
  const { crowd, front } = storedRow ?? { crowd: start, front: start };
  const ends = players.shared.edit("row", () => ({ day, crowd, front }));
  ends.day = day;
  // Without active players, the crowd and the front stay as they are.
  if (goal !== undefined) {
    ends.crowd = approach(crowd, goal, getMaxDailySteps(crowd));
    ends.front = approach(front, goal, FRONT_SPEED_FACTOR * getMaxDailySteps(front));
  }
  ends.crowd = Math.max(minimum, ends.crowd);
  ends.front = Math.max(minimum, ends.front);
  return ends;
}

/**
 * Returns the minimum of `crowd` and `front` on a day, however weak the players are. It rises fast in the
 * first days, then slowly.
 */
const getMinimumEnd = (day: number) => Math.min(56, 16 + 12 * Math.log(1 + day));

const findStrongestStep = (players: Players, list: string) =>
  players.getEntries(list, 1)[0]?.score ?? Number.NEGATIVE_INFINITY;

/** Returns the step of the last week's strongest player, or undefined if there were no players. */
function findStrongestStepOfWeek(players: Players) {
  const today = getDayNumber(getDayEnd());
  const days = Array.from({ length: ACTIVE_DAYS }, (_, ago) => getDayListName(today - ago));
  const strongest = Math.max(...days.map((list) => findStrongestStep(players, list)));
  return Number.isFinite(strongest) ? strongest : undefined;
}

function approach(from: number, goal: number, maxSteps: number) {
  const lead = goal - from;
  return (
    from +
    (lead > 0
      ? Math.min(CATCH_UP_SHARE * lead, maxSteps, MAX_DAILY_STEPS)
      : Math.max(lead, -MAX_DAILY_STEPS_BACK))
  );
}
