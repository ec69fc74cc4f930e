import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { type Received, RoleReceiveWIndow } from "#scripts/commons/draws/role_receive_window";
import { WingReceiveItem } from "./wing_receive_item";

/** Shows the wings that the player has just received, one after the other. */
@component("wing_receive_window")
export class WingReceiveWindow extends RoleReceiveWIndow {
  static override readonly resPath = "prefab/hall/wing/draw/wing_receive_window";

  protected override fillCard(card: Node, { item }: Received) {
    card.addComponent(WingReceiveItem).showReceivedWing(Number(item));
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    wing_receive_window: Windows["role_receive_window"];
  }
}
