import { clock } from "./clock";

/** Something that the player can see, and since when. */
export interface Sight {
  at: number;
}

export const LONG_SEEN: Sight = { at: Number.NEGATIVE_INFINITY };

let next: Sight = { ...LONG_SEEN };

/** For what changes now. It can be seen once the frame is over, and one that unpacks pictures may take a second. */
export function comesIntoSight() {
  next.at = clock.steady();
  return next;
}

/** The frame is over. */
export function frameSeen() {
  comesIntoSight();
  next = { ...LONG_SEEN };
}
