import type { ComponentName } from "#engine/component";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { GF } from "#scripts/global/facts/global_functions";

/** For an event that ends while somebody looks at it: he reads why its window goes. */
export function closeEnded(window: ComponentName) {
  GF.showTip("i18n_12109");
  ViewFactory.closeWindow(window);
}
