let nextRandom = Math.random;

/** Returns a generator of numbers from 0 to 1, which are always the same for a seed. */
export function createRandom(seed: number) {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

/** Makes all following random numbers repeatable. Without a seed, they are random again. */
export function seedRandom(seed?: number) {
  nextRandom = seed === undefined ? Math.random : createRandom(seed);
}

/** Returns a random whole number, both ends included. */
export function rollInteger(low: number, high: number) {
  return low + Math.floor(nextRandom() * (high - low + 1));
}

export function pickRandom<Entry>(entries: readonly Entry[]): Entry {
  return entries[rollInteger(0, entries.length - 1)];
}

/** Returns the index of a random entry. Larger weights are more likely. */
export function pickIndexByWeight(weights: readonly number[], random = nextRandom) {
  let remaining = random() * weights.reduce((sum, weight) => sum + weight, 0);
  const index = weights.findIndex((weight) => {
    remaining -= weight;
    return remaining < 0;
  });
  return index < 0 ? weights.findLastIndex((weight) => weight > 0) : index;
}

/** Returns a random entry. Larger weights are more likely. With `random` the result is repeatable. */
export const pickByWeight = <Entry>(
  entries: readonly Entry[],
  getWeight: (entry: Entry) => number,
  random?: () => number,
): Entry => entries[pickIndexByWeight(entries.map(getWeight), random)];
