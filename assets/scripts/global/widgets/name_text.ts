import type { Label } from "#engine/widgets/label";
import { I18N } from "#scripts/client_core/texts/i18n";
import { GF } from "#scripts/global/definitions/global_functions";

/** Text key for the name of a player who has none. */
export const UNNAMED_TEXT_KEY = "i18n_728";
/**
 * Name of a guild until its players choose one. Of all names, only this and `UNNAMED_TEXT_KEY` are text keys.
 */
const NUMBERED_GUILD_PATTERN = /^i18n_885\(\d+\)$/;

/**
 * Returns a player's name for use within a sentence. Players without a name get the text of
 * `UNNAMED_TEXT_KEY`.
 */
export const getNameForSentence = (name: string | undefined) => name || I18N.getCfgString(UNNAMED_TEXT_KEY);

/** Returns the name of a guild as it is displayed. */
export const formatGuildName = (name: string) =>
  NUMBERED_GUILD_PATTERN.test(name) ? I18N.getCfgString(name) : name;

/**
 * Shows a name exactly as it was typed: a player called "i18n_27" must not appear as "OK". With `maxLength`,
 * longer names are cut.
 */
export function setNameText(label: Label, name: string | undefined, maxLength?: number) {
  const shownName = name || UNNAMED_TEXT_KEY;
  label.notI18n$ = shownName !== UNNAMED_TEXT_KEY && !NUMBERED_GUILD_PATTERN.test(shownName);
  label.text =
    maxLength && label.notI18n$ ? GF.limitString("number", shownName, maxLength, "...") : shownName;
}
