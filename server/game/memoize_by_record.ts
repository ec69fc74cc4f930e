import type { GamePlayer } from "#scripts/entity/game_player";
import { playerFields } from "#scripts/entity/player_props";

const slotsByName = new Map(playerFields.map(({ _prop_name, slot }) => [_prop_name, slot]));

/**
 * A result, with what it depends on: the argument, and the change counters of the record's parts that were
 * read.
 */
interface CachedResult<Result> {
  result: Result;
  dependencies: readonly (readonly [slot: number, count: number])[];
  argument?: string;
}

/**
 * Caches work that depends only on a player's record and on `argument`. The work runs again only if
 * `argument` has changed, or a part of the record that was read the last time. So the work must not read
 * anything else: no clock, server state or shared data, and no unlocks, which depend on all of these. Its own
 * changes to the record must not affect its result.
 */
export function memoizeByRecord<Argument, Result>(work: (record: GamePlayer, argument: Argument) => Result) {
  const cache = new WeakMap<GamePlayer, CachedResult<Result>>();
  return (record: GamePlayer, argument: Argument) => {
    const changes = record._changes;
    const cachedResult = cache.get(record);
    const key = JSON.stringify(argument);
    if (
      cachedResult &&
      cachedResult.argument === key &&
      cachedResult.dependencies.every(([slot, count]) => changes[slot] === count)
    )
      return cachedResult.result;
    const readSlots = new Set<number>();
    const trackedRecord = new Proxy(record, {
      get(_, name) {
        const slot = slotsByName.get(name as string);
        if (slot !== undefined) readSlots.add(slot);
        return Reflect.get(record, name);
      },
    });
    const result = work(trackedRecord, argument);
    cache.set(record, {
      result,
      dependencies: [...readSlots].map((slot) => [slot, changes[slot]]),
      argument: key,
    });
    return result;
  };
}
