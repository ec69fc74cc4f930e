import { component } from "#engine/component";
import { BaseView } from "#scripts/client_core/screens/base_view";

/** The second tab of the event's window while it shows links to the game's web pages. */
@component("linkage86_tab1_hw_window")
export class Linkage86Tab1HwWindow extends BaseView {
  static readonly resPath = "prefab/hall/activity/linkage86/linkage86_tab1_hw_window";
}
