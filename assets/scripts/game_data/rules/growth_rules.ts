/** Number of levels per tier of the mounts. The last one leads to the next tier. */
export const MOUNT_LEVELS_PER_TIER = 10;

/** `lockState` of a locked bonus. Signing the pact replaces all bonuses except the locked ones. */
export const LOCKED_STATE = 1;

/** Row of `GlobalConfigData` with the last server that keeps the first version of the talent trees. */
export const LAST_OLD_TALENTS_ROW = 8000009;
