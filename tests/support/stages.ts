/** A late stage, at which all features are unlocked. */
export const ALL_UNLOCKED_STAGE_ID = 220999999;
