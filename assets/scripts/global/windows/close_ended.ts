import type { ComponentName } from "#engine/component";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { GF } from "#scripts/global/facts/global_functions";

/**
 * For an event that ends while somebody looks at it: he reads why its window goes. With it go those in which he would
 * choose or pay by what he sees, and get something of the next run.
 */
export function closeEnded(...windows: ComponentName[]) {
  GF.showTip("i18n_12109");
  for (const window of windows) ViewFactory.closeWindow(window);
}
