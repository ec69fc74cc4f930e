/*
 * Signs between texts, as the language writes them: Chinese ones are as wide as its letters. Labels fill them in.
 */

/** "(3/5)" */
export const bracketed = (text: string) => `i18n_31070011(${text})`;

/** "[World]" */
export const framed = (text: string | number) => `i18n_31070012(${text})`;

/** "Spins left: 2/6" */
export const labelled = (name: string, value: string | number) => `${name}i18n_31070013:${value}`;

/** "Lv.12" */
export const levelText = (level: number) => `i18n_12330(${level})`;

/** What is left to pay is a share of the price: "-20%", in Chinese "8折". */
export const discountText = (share: number) =>
  `i18n_31070014(${Math.round(10 * share)},${Math.round(100 * (1 - share))})`;
