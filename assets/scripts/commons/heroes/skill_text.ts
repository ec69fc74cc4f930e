import { qualityTextColors } from "#kit/palette";
import { I18N } from "#scripts/client_core/texts/i18n";

const NUMBERS = /<[^<>]*>|\d+(?:\.\d+)?%?/g;
const [, , , , , , BRIGHT] = qualityTextColors;

/** Returns a skill's description for a light background, with colored numbers. */
export function skillText(key: string) {
  return I18N.getCfgString(key).replace(NUMBERS, (found) =>
    found.startsWith("<") ? found : `<color=${BRIGHT}>${found}</color>`,
  );
}
