import { clock } from "#engine/clock";
import {
  TIME_ONE_DAY_MSEC,
  TIME_ONE_HOUR_MSEC,
  TIME_ONE_HOUR_SEC,
} from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { playerFields } from "#scripts/entity/player_props";
import { runAll } from "#server/run_safely";
import type { Bonus } from "./bonus";
import { getDayEnd, getNearestReset, getNextWeeklyReset, getNowInSeconds } from "./days";
import { features } from "./features";
import { memoizeByRecord } from "./memoize_by_record";
import type { Player } from "./player";
import { refreshProperties } from "./properties";
import { advanceQuests, updateStateQuests } from "./quest_progress";

const dayHandlers = features.flatMap(({ onNewDay }) => onNewDay ?? []);
const weekHandlers = features.flatMap(({ onNewWeek }) => onNewWeek ?? []);

/** Starts a new day for the player, and a new week, if the last one is over. */
export function startDayIfDue(player: Player) {
  player.players.markActive(player);
  const times = player.record.timeManger;
  if (clock.now() < getNearestReset(times.dailyTaskResetTime)) return limitResetTimes(times);
  times.dailyTaskResetTime = getDayEnd();
  // Store the time now: a page may stay open for weeks, and a server that is killed can't store when the
  // player left.
  if (player.isOnline) times.LastOfflineTime = getNowInSeconds();
  runAll([...dayHandlers, startWeekIfDue, ({ record }) => advanceQuests(record, "week_sign")], player);
}

function startWeekIfDue(player: Player) {
  const times = player.record.timeManger;
  if (clock.now() < getNearestReset(1000 * times.dailyWeekTaskResetTime)) return;
  times.dailyWeekTaskResetTime = getNextWeeklyReset() / 1000;
  runAll(weekHandlers, player);
}

/**
 * Corrects resets that are too far ahead, because the clock was wrong for a moment. A day that begins within
 * the hour counts as begun, since the clock may have been set back to before its start. A week that begins
 * within a day also counts as begun, since the server may have moved west, where it was still Sunday.
 */
function limitResetTimes(times: GamePlayer["timeManger"]) {
  const now = clock.now();
  const day = getDayEnd(now + TIME_ONE_HOUR_MSEC);
  const week = getNextWeeklyReset(now + TIME_ONE_DAY_MSEC) / 1000;
  if (times.dailyTaskResetTime > day) times.dailyTaskResetTime = day;
  if (times.dailyWeekTaskResetTime > week) times.dailyWeekTaskResetTime = week;
}

function memoizeForPlayer(derive: (record: GamePlayer) => void) {
  const memoized = memoizeByRecord(derive);
  return ({ record }: Player) => memoized(record, undefined);
}

// Collected once, because searching all features with each change takes longer than most of these steps.
const settleSteps = features.flatMap(({ updateDerivedData, settle }) => [
  ...(updateDerivedData ? [memoizeForPlayer(updateDerivedData)] : []),
  ...(settle ? [settle] : []),
]);
const bonusSources = features.flatMap(({ bonuses }) => bonuses ?? []);
const temporaryBonuses = features.flatMap(({ temporaryBonuses }) => temporaryBonuses ?? []);

const refreshBonuses = memoizeByRecord((record, expiringBonuses: readonly Bonus[]) =>
  refreshProperties(record, [...bonusSources.flatMap((bonuses) => bonuses(record)), ...expiringBonuses]),
);
const refreshPlayerProperties = ({ record }: Player) =>
  refreshBonuses(
    record,
    temporaryBonuses.flatMap((bonuses) => bonuses(record)),
  );
const allSteps = [...settleSteps, refreshPlayerProperties, ({ record }: Player) => updateStateQuests(record)];

/** Parts of the record that can change in a message with `hasOnlyIncome`. */
export const COUNTER_FIELDS = ["BagManager", "GameSimpleTaskManager", "CurProgress", "RandomSeed"];
const otherFields = playerFields.filter(({ _prop_name }) => !COUNTER_FIELDS.includes(_prop_name));

/** Number of changes in all parts of the record but `COUNTER_FIELDS` when the player was last settled. */
const changesWhenSettled = new WeakMap<Player, number>();

/** When all derived data of the player was last updated, in seconds. */
const settledAt = new WeakMap<Player, number>();

/**
 * Settles the player if that hasn't happened in the current hour. Runs of events that repeat begin and end in
 * the first two seconds of an hour, so a request always finds the current one.
 */
export function settleIfDue(player: Player) {
  startDayIfDue(player);
  const now = getNowInSeconds();
  const hour = now - (now % TIME_ONE_HOUR_SEC);
  if ((settledAt.get(player) ?? now) <= hour) settle(player);
}

/**
 * Updates everything that is derived from the record. If a message with `hasOnlyIncome` has changed nothing
 * but `COUNTER_FIELDS`, this only updates the properties. The next check of all players then updates the
 * values that depend on the time or on other players.
 */
export function settle(player: Player, hasOnlyIncome = false) {
  const { record, players } = player;
  players.markActive(player);
  const changes = otherFields.reduce((sum, { slot }) => sum + record._changes[slot], 0);
  const isSettled = hasOnlyIncome && changesWhenSettled.get(player) === changes;
  if (!isSettled) settledAt.set(player, getNowInSeconds());
  changesWhenSettled.set(player, changes);
  runAll(isSettled ? [refreshPlayerProperties] : allSteps, player);
}
