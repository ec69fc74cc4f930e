/*
 * Numbers with their symbols, as the language writes them. The results are text keys, which labels translate.
 */

/** Returns the text for a level: "Lv.12". */
export const formatLevel = (level: number) => `i18n_12330(${level})`;

/**
 * Returns the text for a discount. `fraction` is the part of the price that remains to be paid: 0.8 is "-20%",
 * or "8折" in Chinese.
 */
export const formatDiscount = (fraction: number) =>
  `i18n_31070014(${Math.round(10 * fraction)},${Math.round(100 * (1 - fraction))})`;
