import { clock } from "#engine/clock";
import { hasNews } from "./turns";

/**
 * Notices that are shown only once, such as the result of a draw after a lost connection. Each stays here
 * until the player has confirmed it.
 */
export const untold = new Set<string>();

/** Milliseconds between two checks. */
const LOOK = 500;
/** After this many milliseconds, the player counts as away. */
const LONGEST = 30_000;

/**
 * Waits until the player has seen all notices, rewards and news, because they are lost when the page reloads.
 */
export async function whenTold() {
  const end = clock.steady() + LONGEST;
  while ((untold.size > 0 || hasNews()) && clock.steady() < end)
    await new Promise((resolve) => setTimeout(resolve, LOOK));
}
