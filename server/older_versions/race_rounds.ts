import { getPlayerEventTimes } from "#server/game/events/event_times";
import type { Player } from "#server/game/player";
import { tables } from "#server/game/tables";

/**
 * Adds the missing values to a round of the New Server Race from a version before 25 December 2026, in which each
 * player competed in a group of their own.
 */
export function settle({ id, record, serverState: { progress } }: Player) {
  if (!progress || progress.field) return;
  const row = Object.values(tables.ProgressChampionConfigData.getAll()).find(
    ({ ActGroup, ActRound }) => ActGroup === progress.group && ActRound === progress.round,
  );
  const start = (row && getPlayerEventTimes(record, row).startTs) ?? 0;
  Object.assign(progress, { start, from: start, field: id });
}
