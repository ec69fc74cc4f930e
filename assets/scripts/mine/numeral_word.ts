import { I18N } from "#scripts/client_core/texts/i18n";

/** Texts with the words from one to ten. */
const FIRST = 863;
const word = (number: number) => I18N.getCfgString(`i18n_${FIRST + number - 1}`);

/** A number in words, as it is put together in Chinese: three tens two. */
export function numeralWord(number: number): string {
  if (number <= 10) return word(number);
  const [tens, units] = [Math.floor(number / 10), number % 10];
  return `${tens > 1 ? word(tens) : ""}${word(10)}${units > 0 ? word(units) : ""}`;
}
