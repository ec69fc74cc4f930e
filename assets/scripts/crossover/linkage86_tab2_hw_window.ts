import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { Linkage86Manager } from "./gamedata_linkage86";

/**
 * The second tab of the event's window for players overseas. It announces gift codes and, for a limited time,
 * links to the game's web pages.
 */
@component("linkage86_tab2_hw_window")
export class Linkage86Tab2HwWindow extends BaseView {
  static readonly resPath = "prefab/hall/activity/linkage86/linkage86_tab2_hw_window";

  @ncg("banner2") links: Node;

  override onEnable() {
    super.onEnable();
    this.links.active = Linkage86Manager.isEasterOpen();
  }
}
