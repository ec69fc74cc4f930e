import { component } from "#engine/component";
import { NodeEvent } from "#engine/node";
import type { TouchEvent, WheelEvent } from "#engine/touch";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** Layer over the whole screen that records the time of each touch, and passes the touch on. */
@component("screen_touch_view")
export class ScreenTouchView extends BaseComponent {
  override onLoad() {
    super.onLoad();
    this.node.on(NodeEvent.touchStart, this.onTouch, this);
    this.node.on(NodeEvent.touchEnd, this.onTouch, this);
    this.node.on(NodeEvent.wheel, this.onTouch, this);
  }

  private onTouch(touch: TouchEvent | WheelEvent) {
    touch.pass();
    getFeature("power_saving_control").updateTouchTime();
  }
}
