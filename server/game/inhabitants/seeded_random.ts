import { createRandom } from "../random";

/**
 * Returns a generator of random numbers from 0 to 1. The same seeds always result in the same numbers, so
 * results needn't be stored.
 */
export function createSeededRandom(...seeds: readonly (string | number)[]) {
  let seed = 0x811c9dc5;
  for (const character of seeds.join(":")) seed = Math.imul(seed ^ character.charCodeAt(0), 0x01000193);
  return createRandom(seed);
}

export type RandomSource = ReturnType<typeof createSeededRandom>;

export const pickRandomWith = <Entry>(random: RandomSource, entries: readonly Entry[]): Entry =>
  entries[Math.floor(random() * entries.length)];

export function shuffleWith<Entry>(random: RandomSource, entries: readonly Entry[]): Entry[] {
  const shuffled = [...entries];
  for (let index = shuffled.length - 1; index > 0; index--) {
    const other = Math.floor(random() * (index + 1));
    [shuffled[index], shuffled[other]] = [shuffled[other], shuffled[index]];
  }
  return shuffled;
}
