import { numbersAfter } from "../chance";

/**
 * Returns a generator of numbers from 0 to 1, always the same ones for the same words. What follows from them
 * needn't be stored.
 */
export function diceOf(...words: readonly (string | number)[]) {
  let seed = 0x811c9dc5;
  for (const letter of words.join(":")) seed = Math.imul(seed ^ letter.charCodeAt(0), 0x01000193);
  return numbersAfter(seed);
}

export type Dice = ReturnType<typeof diceOf>;

export const pickWith = <Entry>(dice: Dice, entries: readonly Entry[]): Entry =>
  entries[Math.floor(dice() * entries.length)];

export function shuffleWith<Entry>(dice: Dice, entries: readonly Entry[]): Entry[] {
  const shuffled = [...entries];
  for (let place = shuffled.length - 1; place > 0; place--) {
    const other = Math.floor(dice() * (place + 1));
    [shuffled[place], shuffled[other]] = [shuffled[other], shuffled[place]];
  }
  return shuffled;
}
