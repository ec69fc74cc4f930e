/** State of a claimed reward in the player's record. 0: not claimed yet. */
export const CLAIMED = 1;

/** Offset from a recommended line-up's ID to the key of its claim in the player's record. */
export const LINEUP_CLAIM_OFFSET = 100;

/** Offset from an event's ID in the calendar to the ID of the daily counter for its gift. */
export const GIFT_COUNTER_OFFSET = 700;
