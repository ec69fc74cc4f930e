import { clock } from "#engine/clock";
import type { Player } from "./player";

declare module "./player" {
  interface ServerState {
    /** Time up to which the player's allowance is used up, in milliseconds, by purpose. */
    usedUntil?: Record<string, number>;
  }
}

/** Milliseconds granted for the very first claim, because nobody knows how long it took. */
const HEAD_START_MS = 5_000;

/**
 * Returns the time that a player may still have spent on something that the client does alone, such as fights
 * and the coins that they bring. It grows with the clock, up to `most` milliseconds, and each claim uses some
 * of it. So it doesn't matter how many messages a claim comes in.
 */
export function allowance({ serverState }: Player, what: string, most: number) {
  const now = clock.now();
  serverState.usedUntil ??= {};
  const used = serverState.usedUntil;
  // If the clock ran ahead for a moment, this has used up nothing of the time to come.
  used[what] = Math.min(used[what] ?? now - HEAD_START_MS, now);
  const from = Math.max(used[what], now - most);
  return {
    left: now - from,
    use(milliseconds: number) {
      used[what] = Math.min(from + milliseconds, now);
    },
  };
}
