import { clock } from "#engine/clock";
import type { Player } from "./player";

declare module "./player" {
  interface Notes {
    /** Up to when the player's time is used up, by what it was used for, in milliseconds. */
    usedUntil?: Record<string, number>;
  }
}

/** Nobody knows how long the very first one took. */
const HEAD_START = 5_000;

/**
 * The time that a player may still have spent on something that his client does by itself: fights, the coins that
 * they bring. It fills as the clock runs, up to `most` milliseconds, and whatever he claims uses it up. So it does
 * not matter how many messages a claim comes in.
 */
export function allowance({ notes }: Player, what: string, most: number) {
  const now = clock.now();
  notes.usedUntil ??= {};
  const used = notes.usedUntil;
  // A clock that ran ahead for a moment has used up nothing of the time to come.
  used[what] = Math.min(used[what] ?? now - HEAD_START, now);
  const from = Math.max(used[what], now - most);
  return {
    left: now - from,
    use(milliseconds: number) {
      used[what] = Math.min(from + milliseconds, now);
    },
  };
}
