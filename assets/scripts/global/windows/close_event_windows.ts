import type { ComponentName } from "#engine/component";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { GF } from "#scripts/global/definitions/global_functions";

/**
 * Closes an event's windows after its end, and tells the player why. Include windows in which the player
 * chooses or buys something. Otherwise they would get it from the event's next run.
 */
export function closeEventWindows(...windows: ComponentName[]) {
  GF.showTip("i18n_12109");
  for (const window of windows) ViewFactory.closeWindow(window);
}
