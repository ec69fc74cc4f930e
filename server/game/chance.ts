let draw = Math.random;

/** Numbers from 0 to 1, always the same ones after the same seed. */
export function numbersAfter(seed: number) {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

/** Makes all that follows repeatable; without a seed it is left to chance again. */
export function seedChance(seed?: number) {
  draw = seed === undefined ? Math.random : numbersAfter(seed);
}

/** A whole number, both ends included. */
export function between(low: number, high: number) {
  return low + Math.floor(draw() * (high - low + 1));
}

export function pick<Entry>(entries: readonly Entry[]): Entry {
  return entries[between(0, entries.length - 1)];
}

/** The position of the one drawn. */
export function placeByWeight(weights: readonly number[], dice = draw) {
  let left = dice() * weights.reduce((sum, weight) => sum + weight, 0);
  const index = weights.findIndex((weight) => {
    left -= weight;
    return left < 0;
  });
  return index < 0 ? weights.findLastIndex((weight) => weight > 0) : index;
}

/** The larger its weight, the likelier one is. With dice, what is thrown once is always the same. */
export const pickByWeight = <Entry>(
  entries: readonly Entry[],
  weightOf: (entry: Entry) => number,
  dice?: () => number,
): Entry => entries[placeByWeight(entries.map(weightOf), dice)];
