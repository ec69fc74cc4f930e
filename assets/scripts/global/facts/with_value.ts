import { I18N } from "#scripts/client_core/texts/i18n";

const CHINESE = /\p{Script=Han}$/u;

/** What is raised, and by how much: "ATK +5%". Chinese needs no blank there. */
export function withValue(name: string, value: string) {
  const words = I18N.getCfgString(name);
  return `${words}${CHINESE.test(words) ? "" : " "}${value}`;
}
