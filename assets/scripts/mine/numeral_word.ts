import { I18N } from "#scripts/client_core/texts/i18n";

/** Number of the i18n text with the word for 1. The words for 2 to 10 follow. */
const FIRST_NUMBER_TEXT = 863;
const getNumeral = (number: number) => I18N.getCfgString(`i18n_${FIRST_NUMBER_TEXT + number - 1}`);

/** Returns a number from 1 to 99 in words, composed as in Chinese: 32 is "three ten two". */
export function formatNumeral(number: number): string {
  if (number <= 10) return getNumeral(number);
  const tens = Math.floor(number / 10);
  const units = number % 10;
  return `${tens > 1 ? getNumeral(tens) : ""}${getNumeral(10)}${units > 0 ? getNumeral(units) : ""}`;
}
