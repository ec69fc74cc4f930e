import type { Label } from "#engine/widgets/label";
import { I18N } from "#scripts/client_core/texts/i18n";
import "#scripts/client_core/texts/i18n_labels";
import { GF } from "#scripts/global/facts/global_functions";

/** What somebody without a name is called. */
export const NAMELESS = "i18n_728";
/** What a guild is called until its players have found a name: only these two are texts of the game. */
const NUMBERED_GUILD = /^i18n_885\(\d+\)$/;

/** A name for the middle of a sentence. */
export const nameInText = (name: string | undefined) => name || I18N.getCfgString(NAMELESS);

/** A guild's name as it reads. */
export const guildNameOf = (name: string) => (NUMBERED_GUILD.test(name) ? I18N.getCfgString(name) : name);

/** Shows a name as it was typed: whoever is called "i18n_27" is not called "OK". Long ones are cut where it says so. */
export function writeName(label: Label, name: string | undefined, longest?: number) {
  const shown = name || NAMELESS;
  label.notI18n$ = shown !== NAMELESS && !NUMBERED_GUILD.test(shown);
  label.text = longest && label.notI18n$ ? GF.limitString("number", shown, longest, "...") : shown;
}
