import { randomFrom } from "../random";

/**
 * Returns a generator of random numbers from 0 to 1, seeded with `words`. The same words always give the same
 * numbers, so results needn't be stored.
 */
export function seededRandom(...words: readonly (string | number)[]) {
  let seed = 0x811c9dc5;
  for (const letter of words.join(":")) seed = Math.imul(seed ^ letter.charCodeAt(0), 0x01000193);
  return randomFrom(seed);
}

export type RandomSource = ReturnType<typeof seededRandom>;

export const pickRandomWith = <Entry>(dice: RandomSource, entries: readonly Entry[]): Entry =>
  entries[Math.floor(dice() * entries.length)];

export function shuffleWith<Entry>(dice: RandomSource, entries: readonly Entry[]): Entry[] {
  const shuffled = [...entries];
  for (let place = shuffled.length - 1; place > 0; place--) {
    const other = Math.floor(dice() * (place + 1));
    [shuffled[place], shuffled[other]] = [shuffled[other], shuffled[place]];
  }
  return shuffled;
}
