import { I18N } from "#scripts/client_core/texts/i18n";

/** Of a time such as "29 Days 14 h" the larger unit says enough below a button. */
export function largestUnit(time: string) {
  const text = I18N.getCfgString(time);
  const [largest] = /^.*?\p{L}(?=\s*\d)/u.exec(text) ?? [text];
  return largest;
}

/** What a button leads to, and below it how long. */
export function nameOverTime(name: string, time: string) {
  return `${I18N.getCfgString(name)}\n${largestUnit(time)}`;
}
