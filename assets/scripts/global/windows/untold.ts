import { clock } from "#engine/clock";
import { hasNews } from "./turns";

/** What the player will hear only once, such as what became of a draw when the line broke, until he has confirmed it. */
export const untold = new Set<string>();

/** Milliseconds between two looks, and until somebody counts as away. */
const LOOK = 500;
const LONGEST = 30_000;

/** A page that starts anew knows nothing of it any more, nor of what the player has just won or is about to hear. */
export async function whenTold() {
  const end = clock.steady() + LONGEST;
  while ((untold.size > 0 || hasNews()) && clock.steady() < end)
    await new Promise((resolve) => setTimeout(resolve, LOOK));
}
