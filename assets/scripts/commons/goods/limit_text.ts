/**
 * Returns a text such as "3/5" for the number that is left of a maximum. A maximum of 0 or less means no
 * limit.
 */
export const formatLimit = (remaining: number, maxCount: number) =>
  maxCount > 0 ? `i18n_644 ${Math.max(0, remaining)}/${maxCount}` : "i18n_766";
