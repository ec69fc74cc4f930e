import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { I18N } from "#scripts/client_core/texts/i18n";

/**
 * Asks a question right after the start, but not before the texts have loaded, because nobody can answer a
 * bare text key.
 */
export function whenTextsLoaded<Owner extends object>(callback: (this: Owner) => void, owner: Owner) {
  if (I18N.checkLanLoaded(I18N.lang)) callback.call(owner);
  else Notifier.listen(FrameEvent.SYS_LAN_CONFIG_LOADED, callback, owner, true);
}
