import { clock } from "./clock";

/** When something became visible. */
export interface Sight {
  at: number;
}

export const LONG_SEEN: Sight = { at: Number.NEGATIVE_INFINITY };

let next: Sight = { ...LONG_SEEN };

/** Returns when a change made now becomes visible: `at` is updated at the end of the frame. */
export function comesIntoSight() {
  next.at = clock.steady();
  return next;
}

/** Ends the frame: everything that changed in it is now visible. */
export function frameSeen() {
  comesIntoSight();
  next = { ...LONG_SEEN };
}
