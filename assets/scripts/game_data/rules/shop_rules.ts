/** Maximum number per purchase in the exchange shops, which limits the response time. */
export const MAX_PER_PURCHASE = 100_000;

/** ID of the store with bundles and daily specials. */
export const WELFARE_STORE_ID = 5;

/** Number of days for which a bundle replaces the daily specials. */
export const BUNDLE_DAYS = 7;

export const LUCKY_CARD_STORE_ID = 9;

/** IDs of the stores with the first recharge's tiers. Each game server only sells tiers of one store. */
export const FIRST_RECHARGE_STORE_IDS = [11, 14];

/** Row of `GlobalConfigData` with the product that unlocks the paid rewards of the weekly pass. */
export const WEEK_PASS_PRODUCT_ROW = 8000031;

/** `ExpirtionTime` of a privilege card that never expires. */
export const NEVER_EXPIRES = -1;

/**
 * Returns a price in token coins, each of which is worth a hundredth of the currency's unit. Rounds off the
 * inaccuracy first, because 100 × 1.1 is slightly more than 110, which must not cost another coin.
 */
export const toTokenCoins = (price: number) => Math.ceil(Number((100 * price).toFixed(6)));
