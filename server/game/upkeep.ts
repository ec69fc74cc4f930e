import { clock } from "#engine/clock";
import {
  TIME_ONE_DAY_MSEC,
  TIME_ONE_HOUR_MSEC,
  TIME_ONE_HOUR_SEC,
} from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { playerFields } from "#scripts/entity/player_props";
import { doAll } from "#server/guarded";
import type { Bonus } from "./bonus";
import { nextDay, nextWeek, resetNear, seconds } from "./days";
import { features } from "./features";
import { follow } from "./following";
import type { Player } from "./player";
import { refreshProperties } from "./properties";
import { happened, measureQuests } from "./quest_book";

const newDays = features.flatMap(({ newDay }) => newDay ?? []);
const newWeeks = features.flatMap(({ newWeek }) => newWeek ?? []);

/** Begins the player's day, and maybe week, when the last one is over. */
export function startDayIfDue(player: Player) {
  player.players.touch(player);
  const times = player.record.timeManger;
  if (clock.now() < resetNear(times.dailyTaskResetTime)) return keepWithin(times);
  times.dailyTaskResetTime = nextDay();
  // A page may stay open for weeks, and services that are killed can't say then when he left.
  if (player.isHere) times.LastOfflineTime = seconds();
  doAll([...newDays, startWeekIfDue, ({ record }) => happened(record, "week_sign")], player);
}

function startWeekIfDue(player: Player) {
  const times = player.record.timeManger;
  if (clock.now() < resetNear(1000 * times.dailyWeekTaskResetTime)) return;
  times.dailyWeekTaskResetTime = nextWeek() / 1000;
  doAll(newWeeks, player);
}

/**
 * A clock that ran ahead for a moment has told of days that are still to come. One that begins within the hour has begun
 * already: the clock was set back over its turn. So has a week that begins within a day: the services may have moved to
 * the west, where it was Sunday still.
 */
function keepWithin(times: GamePlayer["timeManger"]) {
  const now = clock.now();
  const [day, week] = [nextDay(now + TIME_ONE_HOUR_MSEC), nextWeek(now + TIME_ONE_DAY_MSEC) / 1000];
  if (times.dailyTaskResetTime > day) times.dailyTaskResetTime = day;
  if (times.dailyWeekTaskResetTime > week) times.dailyWeekTaskResetTime = week;
}

function inPlayer(derive: (record: GamePlayer) => void) {
  const followed = follow(derive);
  return ({ record }: Player) => followed(record, undefined);
}

// Gathered once: to look for them in all features with each change takes longer than most of them.
const steps = features.flatMap(({ derive, settle }) => [
  ...(derive ? [inPlayer(derive)] : []),
  ...(settle ? [settle] : []),
]);
const lasting = features.flatMap(({ bonuses }) => bonuses ?? []);
const passing = features.flatMap(({ passingBonuses }) => passingBonuses ?? []);

const followBonuses = follow((record, others: readonly Bonus[]) =>
  refreshProperties(record, [...lasting.flatMap((bonuses) => bonuses(record)), ...others]),
);
const followProperties = ({ record }: Player) =>
  followBonuses(
    record,
    passing.flatMap((bonuses) => bonuses(record)),
  );
const everything = [...steps, followProperties, ({ record }: Player) => measureQuests(record)];

/** Parts of the record that a message changes which `hasOnlyCounted`. */
export const COUNTERS = ["BagManager", "GameSimpleTaskManager", "CurProgress", "RandomSeed"];
const others = playerFields.filter(({ _prop_name }) => !COUNTERS.includes(_prop_name));

/** How often all the rest had changed when a player was settled last. */
const settled = new WeakMap<Player, number>();

/** In which second that was. */
const settledAt = new WeakMap<Player, number>();

/**
 * Events begin and end with the first or the second second of an hour: whoever asks for something finds the run that is
 * on, not the last one.
 */
export function catchUp(player: Player) {
  startDayIfDue(player);
  const now = seconds();
  const hour = now - (now % TIME_ONE_HOUR_SEC);
  if ((settledAt.get(player) ?? now) <= hour) settle(player);
}

/**
 * Brings up to date what follows from the rest of the record. Nothing does after a message that `hasOnlyCounted`; and what
 * hangs on the time or on others is found by the next look at everybody, as for those who are idle.
 */
export function settle(player: Player, hasOnlyCounted = false) {
  const { record, players } = player;
  players.touch(player);
  const changes = others.reduce((sum, { slot }) => sum + record._changes[slot], 0);
  const isSettled = hasOnlyCounted && settled.get(player) === changes;
  if (!isSettled) settledAt.set(player, seconds());
  settled.set(player, changes);
  doAll(isSettled ? [followProperties] : everything, player);
}
