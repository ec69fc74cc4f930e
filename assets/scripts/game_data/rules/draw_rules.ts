/** Row of `SpecialStoreConfigData` that names the current hero pool. */
export const CURRENT_HERO_POOL_ROW = 2;

/**
 * Row of `GlobalConfigData` with the number of rounds of a hero pool. An empty pool is refilled for the next
 * round.
 */
export const POOL_ROUNDS_ROW = 12041;

/** Default number of rounds, if `POOL_ROUNDS_ROW` is missing or empty. */
export const DEFAULT_POOL_ROUNDS = 4;

/** Row of `GlobalConfigData` with the number of artifact draws that earn an extra one. */
export const DRAWS_TO_EXTRA_ROW = 5023;

/** Row of `GlobalConfigData` with the number of draws after which a wing is guaranteed. */
export const WING_GUARANTEE_ROW = 120;

export const TICKETS_PER_WING_DRAW = 10;

export const PURPLE_QUALITY = 4;
