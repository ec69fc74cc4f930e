import type { ComponentName } from "#engine/component";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { GF } from "#scripts/global/definitions/global_functions";

/**
 * Closes windows whose event has ended, and tells the player why. Also pass windows in which the player
 * chooses or pays based on what they see, because they would get something from the next run.
 */
export function closeEventWindows(...windows: ComponentName[]) {
  GF.showTip("i18n_12109");
  for (const window of windows) ViewFactory.closeWindow(window);
}
