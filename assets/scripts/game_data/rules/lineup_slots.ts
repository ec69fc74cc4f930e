/** Number of slots whose gloops fight, in most line-ups. Those for helpers come after them. */
export const FIGHTER_COUNT = 3;

/**
 * Slots whose gloops fight, in most line-ups. The Rampage Championship and the Heavenly Palace have other
 * ones.
 */
export const FIGHTER_SLOTS = [0, 1, 2];

/** Number of slots whose gloops only help the fighters, in most line-ups. */
export const HELPER_COUNT = 3;
