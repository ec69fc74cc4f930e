import { setTranslator, type TextComponent } from "#engine/translator";
import { Label } from "#engine/widgets/label";
import { copyPathOnTouch } from "#scripts/client_core/debug/i18n_path_copier";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { I18N } from "./i18n";
import { applyLanguageFont } from "./i18n_ttf";

/** Labels and rich texts that have loaded. They are translated again when the language changes. */
const loadedComponents = new Set<TextComponent>();

const mayContainKeys = (text: string) => text.includes("i18n");

/** Returns the text components of all screens by node ID, for the testers' search. */
export function getTextComponents() {
  $Global.TextComps ??= new Map();
  return $Global.TextComps as Map<number, TextComponent>;
}

setTranslator({
  translate: (text) => (mayContainKeys(text) ? I18N.getCfgString(text) : undefined),

  onTextLoaded(component) {
    loadedComponents.add(component);
    if (component instanceof Label) applyLanguageFont(component);
    if (!DEBUG_MODEL) return;
    getTextComponents().set(component.node.id, component);
    if (I18N.autoCopyLabelPath && component instanceof Label && mayContainKeys(component.wording))
      copyPathOnTouch(component);
  },

  onTextDestroyed(component) {
    loadedComponents.delete(component);
    if (DEBUG_MODEL) getTextComponents().delete(component.node.id);
  },
});

Notifier.listen(FrameEvent.SYS_LAN_CONFIG_LOADED, () => {
  for (const component of [...loadedComponents]) component.translateAgain();
});
