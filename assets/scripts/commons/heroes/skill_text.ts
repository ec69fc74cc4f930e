import { qualityTextColors } from "#kit/palette";
import { I18N } from "#scripts/client_core/texts/i18n";

const NUMBERS = /<[^<>]*>|\d+(?:\.\d+)?%?/g;
const [, , , , , , BRIGHT] = qualityTextColors;

/** What a skill does, for a light ground, with its numbers in colour. */
export function skillText(key: string) {
  return I18N.getCfgString(key).replace(NUMBERS, (found) =>
    found.startsWith("<") ? found : `<color=${BRIGHT}>${found}</color>`,
  );
}
