import type { GamePlayer } from "#scripts/entity/game_player";
import { playerFields } from "#scripts/entity/player_props";

const slots = new Map(playerFields.map(({ _prop_name, slot }) => [_prop_name, slot]));

/**
 * A result, with what it depends on: the change counters of the record's parts that were read, and the given
 * value.
 */
interface Done<Result> {
  result: Result;
  parts: readonly (readonly [slot: number, count: number])[];
  given?: string;
}

/**
 * Caches work that depends only on a player's record and on `given`. It runs again only if `given` has
 * changed, or a part of the record that it read the last time. So it must not read anything else: no clock,
 * server state or shared data, and no unlocks, which depend on all of these. Its own changes to the record
 * must not affect its result.
 */
export function memoizeByRecord<Given, Result>(work: (record: GamePlayer, given: Given) => Result) {
  const known = new WeakMap<GamePlayer, Done<Result>>();
  return (record: GamePlayer, given: Given) => {
    const changes = record._changes;
    const done = known.get(record);
    const key = JSON.stringify(given);
    if (done && done.given === key && done.parts.every(([slot, count]) => changes[slot] === count))
      return done.result;
    const read = new Set<number>();
    const watched = new Proxy(record, {
      get(_, name) {
        const slot = slots.get(name as string);
        if (slot !== undefined) read.add(slot);
        return Reflect.get(record, name);
      },
    });
    const result = work(watched, given);
    known.set(record, { result, parts: [...read].map((slot) => [slot, changes[slot]]), given: key });
    return result;
  };
}
