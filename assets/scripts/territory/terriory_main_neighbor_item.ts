import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { drawAvatar } from "./territory_avatars";
import type { Member } from "./territory_lands";

/** The owner of a neighboring camp: their avatar, and their barbecue unless it is a small one. */
@component("terriory_main_neighbor_item")
export class TerritoryMainNeighBorItem extends BaseComponent {
  @ncg("icon") icon: Node;
  @ncg("types") types: Node;
  @ncg({ list: "types.type_[1-3]" }) dishes: Node[];
  clickCb: (() => void) | undefined = undefined;

  initItem(member: Member | undefined) {
    this.icon.active = member !== undefined;
    this.types.active = Boolean(member?.BBQ.Type);
    const type = member?.BBQ.Type ?? 0;
    for (const [index, dish] of this.dishes.entries()) dish.active = type > 1 && index + 1 === type;
    if (member) drawAvatar(this.icon, member, { isCard: false });
  }

  @ccg("btn")
  onClick() {
    this.clickCb?.();
  }
}
