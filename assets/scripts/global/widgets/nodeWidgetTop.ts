import { Component, component } from "#engine/component";
import { Align } from "#engine/widgets/align";
import { GF } from "#scripts/global/facts/global_functions";

/** What long phones need at the upper edge for their camera. */
const CAMERA = 50;

/** Keeps what stands at the upper edge of the screen out of the way of the camera. */
@component("nodeWidgetTop")
export class NodeWidgetTop extends Component {
  override onLoad() {
    if (!GF.isFullPhone()) return;
    const align = this.getComponent(Align);
    if (typeof align?.top !== "number") {
      this.node.y -= CAMERA;
      return;
    }
    align.top += CAMERA;
    align.updateAlignment();
  }
}
