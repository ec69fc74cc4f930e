import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { TerritoryManager } from "./gamedata_territory";
import { TerritoryMainNeighBorItem } from "./terriory_main_neighbor_item";

/** Buttons that lead to the previous and the next camp in the list. */
@component("neighbor_buttons")
export class NeighborButtons extends BaseComponent {
  @ncg("neighbor.change_view") view: Node;
  @ncg({
    path: "neighbor.change_view.left",
    comp: TerritoryMainNeighBorItem,
    type: TerritoryMainNeighBorItem,
  })
  left: TerritoryMainNeighBorItem;
  @ncg({
    path: "neighbor.change_view.right",
    comp: TerritoryMainNeighBorItem,
    type: TerritoryMainNeighBorItem,
  })
  right: TerritoryMainNeighBorItem;
  visit: (playerId: number) => void = () => {};

  /**
   * Shows the buttons. Two camps need only one, and a single camp none. `hasList` is false if the player
   * hasn't come from a list. The buttons are then hidden.
   */
  show(hasList: boolean, owner: number) {
    const lands = TerritoryManager.showNeighborList;
    this.view.active = hasList && lands.length > 1;
    if (!this.view.active) return;
    const index = lands.findIndex(({ PlayerUid }) => PlayerUid === owner);
    const before = lands.at(index < 0 ? -1 : index - 1);
    const after = lands[(index + 1) % lands.length];
    this.setTarget(this.left, lands.length > 2 ? before : undefined);
    this.setTarget(this.right, after);
  }

  private setTarget(
    item: TerritoryMainNeighBorItem,
    land: (typeof TerritoryManager.showNeighborList)[number] | undefined,
  ) {
    item.node.active = land !== undefined;
    item.initItem(land);
    item.clickCb = () => land && this.visit(land.PlayerUid);
  }
}
