/** Number of slots in a line-up whose gloops fight. Those for helpers come after them. */
export const FIGHTER_COUNT = 3;

/** Slots of a line-up whose gloops fight. */
export const FIGHTER_SLOTS = [0, 1, 2];

/** Number of slots in a line-up whose gloops only help the fighters. */
export const HELPER_COUNT = 3;
