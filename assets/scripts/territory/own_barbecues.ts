import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { TerritoryManager } from "./gamedata_territory";
import { TerrioryBBQItem } from "./territory_bbq_item";

/** Barbecue sizes from top to bottom. */
const BARBECUE_SIZES = [3, 2, 1];

/** The barbecues that the player is waiting for, and slots for more. */
@component("own_barbecues")
export class OwnBarbecues extends BaseComponent {
  @ncg("state_layout.bbq_view") view: Node;
  @ncg("bbq_state") template: Node;

  show(isShown: boolean) {
    this.view.active = isShown;
    if (!isShown) return;
    for (const [index, type] of BARBECUE_SIZES.entries()) {
      const ownBarbecue = TerritoryManager.selfBBQInfo?.get(type);
      const holder = this.view.children[index];
      const isVisible = ownBarbecue !== undefined || Boolean(SystemInfo.territoryBBQCell);
      holder.active = isVisible;
      if (!isVisible) continue;
      const cell = holder.children[0] ?? holder.addChild(UIUtils.instantiate(this.template));
      cell.active = true;
      cell.setPosition(0, 0);
      UIUtils.addScriptComponent(cell, TerrioryBBQItem).init(type, ownBarbecue);
    }
  }
}
