/* Numbers with their signs, as the language writes them. Labels fill them in. */

/** "Lv.12" */
export const levelText = (level: number) => `i18n_12330(${level})`;

/** What is left to pay is a share of the price: "-20%", in Chinese "8折". */
export const discountText = (share: number) =>
  `i18n_31070014(${Math.round(10 * share)},${Math.round(100 * (1 - share))})`;
