import type { Label } from "#engine/widgets/label";
import "#scripts/client_core/texts/i18n_labels";
import { GF } from "#scripts/global/facts/global_functions";

/** What somebody without a name is called. Of all names only this one is a text of the game. */
export const NAMELESS = "i18n_728";

/** Shows a name as it was typed: whoever is called "i18n_27" is not called "OK". Long ones are cut where it says so. */
export function writeName(label: Label, name: string | undefined, longest?: number) {
  const shown = name || NAMELESS;
  label.notI18n$ = shown !== NAMELESS;
  label.text = longest && label.notI18n$ ? GF.limitString("number", shown, longest, "...") : shown;
}
