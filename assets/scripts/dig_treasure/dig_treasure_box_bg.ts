import { component } from "#engine/component";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** The tile below a block. */
@component("dig_treasure_box_bg")
export class DigTreasureBoxBg extends BaseComponent {
  reset() {
    this.node.active = false;
  }
}
