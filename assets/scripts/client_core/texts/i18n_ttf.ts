import { assets } from "#engine/assets/assets";
import type { Bundle } from "#engine/assets/bundle";
import type { Label } from "#engine/widgets/label";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import type { I18NClass } from "./i18n";
import "#scripts/client_core/screens/ui_assets";

/** Font of all languages without their own. */
const DEFAULT_FONT = "images/common_font/fzcy_jt";

function getFontPath(bundle: Bundle, mainLanguage: string, subLanguage: string) {
  if (subLanguage && subLanguage !== mainLanguage) return `${DEFAULT_FONT}_${mainLanguage}_${subLanguage}`;
  return bundle.name === "resources" ? "" : `${DEFAULT_FONT}_${mainLanguage}`;
}

/** Replaces the default font with the one for the current language, if there is one. */
export async function useLanguageFont(
  i18n: I18NClass,
  bundle: Bundle,
  resources: Bundle,
  mainLanguage: string,
  subLanguage: string,
) {
  const fallback = resources.find(DEFAULT_FONT, "font");
  const ownFont = bundle.find(getFontPath(bundle, mainLanguage, subLanguage), "font");
  if (!fallback || !ownFont) return;
  assets.override(fallback.id, ownFont.id);
  i18n.langTTF = await assets.load(DEFAULT_FONT, "font");
  Notifier.trigger(FrameEvent.SYS_LAN_TTF_LOADED);
}

/** Gives a label the current language's font if it has the default one. */
export function applyLanguageFont(label: Label) {
  const { langTTF } = core.I18N;
  if (langTTF && label.font?.path === DEFAULT_FONT) label.font = langTTF;
}
