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
import { dayEnd, nearestReset, nextWeek, seconds } from "./days";
import { features } from "./features";
import { memoizeByRecord } from "./memoize_by_record";
import type { Player } from "./player";
import { refreshProperties } from "./properties";
import { advanceQuests, updateStateQuests } from "./quest_progress";

const dayStarts = features.flatMap(({ onNewDay }) => onNewDay ?? []);
const weekStarts = features.flatMap(({ onNewWeek }) => onNewWeek ?? []);

/** Starts a new day for the player, and a new week, if the last one is over. */
export function startDayIfDue(player: Player) {
  player.players.markActive(player);
  const times = player.record.timeManger;
  if (clock.now() < nearestReset(times.dailyTaskResetTime)) return limitResetTimes(times);
  times.dailyTaskResetTime = dayEnd();
  // Store the time now: a page may stay open for weeks, and a server that is killed can't store when the
  // player left.
  if (player.isOnline) times.LastOfflineTime = seconds();
  runAll([...dayStarts, startWeekIfDue, ({ record }) => advanceQuests(record, "week_sign")], player);
}

function startWeekIfDue(player: Player) {
  const times = player.record.timeManger;
  if (clock.now() < nearestReset(1000 * times.dailyWeekTaskResetTime)) return;
  times.dailyWeekTaskResetTime = nextWeek() / 1000;
  runAll(weekStarts, player);
}

/**
 * Corrects resets that are too far ahead, because the clock was wrong for a moment. A day that begins within
 * the hour counts as begun, since the clock may have been set back to before its start. So does a week that
 * begins within a day, since the server may have moved west, where it was still Sunday.
 */
function limitResetTimes(times: GamePlayer["timeManger"]) {
  const now = clock.now();
  const day = dayEnd(now + TIME_ONE_HOUR_MSEC);
  const week = nextWeek(now + TIME_ONE_DAY_MSEC) / 1000;
  if (times.dailyTaskResetTime > day) times.dailyTaskResetTime = day;
  if (times.dailyWeekTaskResetTime > week) times.dailyWeekTaskResetTime = week;
}

function forPlayer(derive: (record: GamePlayer) => void) {
  const memoized = memoizeByRecord(derive);
  return ({ record }: Player) => memoized(record, undefined);
}

// Collected once, because searching all features with each change takes longer than most of these steps.
const steps = features.flatMap(({ updateDerivedData, settle }) => [
  ...(updateDerivedData ? [forPlayer(updateDerivedData)] : []),
  ...(settle ? [settle] : []),
]);
const permanentBonuses = features.flatMap(({ bonuses }) => bonuses ?? []);
const temporaryBonuses = features.flatMap(({ temporaryBonuses }) => temporaryBonuses ?? []);

const refreshBonuses = memoizeByRecord((record, derivedFields: readonly Bonus[]) =>
  refreshProperties(record, [...permanentBonuses.flatMap((bonuses) => bonuses(record)), ...derivedFields]),
);
const refreshPlayerProperties = ({ record }: Player) =>
  refreshBonuses(
    record,
    temporaryBonuses.flatMap((bonuses) => bonuses(record)),
  );
const allSteps = [...steps, refreshPlayerProperties, ({ record }: Player) => updateStateQuests(record)];

/** Parts of the record that can change in a message with `hasOnlyIncome`. */
export const COUNTER_FIELDS = ["BagManager", "GameSimpleTaskManager", "CurProgress", "RandomSeed"];
const derivedFields = playerFields.filter(({ _prop_name }) => !COUNTER_FIELDS.includes(_prop_name));

/** Number of changes in all parts of the record but `COUNTER_FIELDS` when the player was last settled. */
const changesWhenSettled = new WeakMap<Player, number>();

/** When the player was last settled, in seconds. */
const settledAt = new WeakMap<Player, number>();

/**
 * Settles the player if that hasn't happened in the current hour. Events begin and end in the first two
 * seconds of an hour, so a request always finds the current run.
 */
export function settleIfDue(player: Player) {
  startDayIfDue(player);
  const now = seconds();
  const hour = now - (now % TIME_ONE_HOUR_SEC);
  if ((settledAt.get(player) ?? now) <= hour) settle(player);
}

/**
 * Updates everything that is derived from the record. After a message that `hasOnlyIncome`, only the
 * properties can change. Values that depend on the time or on others are updated by the next check of all
 * players.
 */
export function settle(player: Player, hasOnlyIncome = false) {
  const { record, players } = player;
  players.markActive(player);
  const changes = derivedFields.reduce((sum, { slot }) => sum + record._changes[slot], 0);
  const isSettled = hasOnlyIncome && changesWhenSettled.get(player) === changes;
  if (!isSettled) settledAt.set(player, seconds());
  changesWhenSettled.set(player, changes);
  runAll(isSettled ? [refreshPlayerProperties] : allSteps, player);
}
