import { I18N } from "#scripts/client_core/texts/i18n";

/** What a button leads to, and below it how long: of a time such as "29 Days 14 h" the larger unit says enough. */
export function nameOverTime(name: string, time: string) {
  const text = I18N.getCfgString(time);
  const [largest] = /^.*?\p{L}(?=\s*\d)/u.exec(text) ?? [text];
  return `${I18N.getCfgString(name)}\n${largest}`;
}
