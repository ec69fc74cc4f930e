import { clock } from "#engine/clock";
import type { Player } from "./player";

declare module "./player" {
  interface ServerState {
    /**
     * Time up to which the allowance is used up, as a timestamp in milliseconds, by purpose. See
     * `getAllowance`.
     */
    usedUntil?: Record<string, number>;
  }
}

/** Milliseconds granted for the very first claim, because the time that it took is unknown. */
const HEAD_START_MS = 5_000;

/**
 * Returns how much time a player may still claim for something that only the client simulates, such as fights
 * and the coins that they bring. `left` is this time in milliseconds, and `use` takes some of it. The time
 * grows with the clock, up to `limit`, so splitting a claim into several messages gains nothing.
 */
export function getAllowance({ serverState }: Player, purpose: string, limit: number) {
  const now = clock.now();
  serverState.usedUntil ??= {};
  const usedUntil = serverState.usedUntil;
  // If the clock was ahead for a moment, the stored time may lie in the future. Don't make the player wait
  // for it.
  usedUntil[purpose] = Math.min(usedUntil[purpose] ?? now - HEAD_START_MS, now);
  const freeSince = Math.max(usedUntil[purpose], now - limit);
  return {
    left: now - freeSince,
    use(milliseconds: number) {
      usedUntil[purpose] = Math.min(freeSince + milliseconds, now);
    },
  };
}
