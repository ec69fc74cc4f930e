import { I18N } from "#scripts/client_core/texts/i18n";

const CHINESE = /\p{Script=Han}$/u;

/** Returns a property and its increase: "ATK +5%". In Chinese there is no space between them. */
export function formatPropertyValue(name: string, value: string) {
  const text = I18N.getCfgString(name);
  return `${text}${CHINESE.test(text) ? "" : " "}${value}`;
}
