import { qualityTextColors } from "#kit/palette";
import { I18N } from "#scripts/client_core/texts/i18n";

const NUMBERS_AND_TAGS = /<[^<>]*>|\d+(?:\.\d+)?%?/g;
const [, , , , , , HIGHLIGHT_COLOR] = qualityTextColors;

/** Returns a skill's description for a light background, with colored numbers. */
export function formatSkillText(key: string) {
  return I18N.getCfgString(key).replace(NUMBERS_AND_TAGS, (found) =>
    found.startsWith("<") ? found : `<color=${HIGHLIGHT_COLOR}>${found}</color>`,
  );
}
