import { clock } from "./clock";

/** When something became visible, in milliseconds of `clock.steady`. */
export interface Visibility {
  at: number;
}

export const LONG_VISIBLE: Visibility = { at: Number.NEGATIVE_INFINITY };

let nextVisibility: Visibility = { ...LONG_VISIBLE };

/** Returns when a change made now becomes visible: `at` is updated at the end of the frame. */
export function getVisibilityFromNow() {
  nextVisibility.at = clock.steady();
  return nextVisibility;
}

/** Ends the frame: everything that changed in it is now visible. */
export function endFrameVisibility() {
  getVisibilityFromNow();
  nextVisibility = { ...LONG_VISIBLE };
}
