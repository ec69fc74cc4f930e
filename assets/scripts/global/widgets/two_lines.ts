import { I18N } from "#scripts/client_core/texts/i18n";

/** What a button leads to, and below it how long: of a time such as "29 Days 14 h" the larger unit says enough. */
export function nameOverTime(name: string, time: string) {
  const [largest] = I18N.getCfgString(time).split(/(?<=\p{L})\s*(?=\d)/u);
  return `${I18N.getCfgString(name)}\n${largest}`;
}
