import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { I18N } from "#scripts/client_core/texts/i18n";

/**
 * Runs the callback once the texts of the language have loaded, or immediately if they have. Questions to the
 * player need this right after the start, because they would only show text keys.
 */
export function whenTextsLoaded<Owner extends object>(callback: (this: Owner) => void, owner: Owner) {
  if (I18N.checkLanLoaded(I18N.lang)) callback.call(owner);
  else Notifier.listen(FrameEvent.SYS_LAN_CONFIG_LOADED, callback, owner, true);
}
