import { component } from "#engine/component";
import { NodeEvent } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { powerSaving } from "./neighbours";

/** Lies over everything and notes each touch, which goes on to what lies below. */
@component("screen_touch_view")
export class ScreenTouchView extends BaseComponent {
  override onLoad() {
    super.onLoad();
    this.node.on(NodeEvent.touchStart, this.onTouch, this);
    this.node.on(NodeEvent.touchEnd, this.onTouch, this);
  }

  private onTouch(touch: TouchEvent) {
    touch.pass();
    powerSaving()?.updateTouchTime();
  }
}
