import { Component, component } from "#engine/component";
import { tween, tweens } from "#engine/tween";

const PRESSED_SCALE = 0.84;

/** A pointer that repeats a tapping motion. */
@component("guide_hand")
export class GuideHand extends Component {
  override onEnable() {
    this.node.scale = 1;
    const tap = tween(this.node)
      .delay(0.28)
      .to(0.16, { scale: PRESSED_SCALE }, { easing: "quadOut" })
      .to(0.3, { scale: 1 }, { easing: "backOut" });
    tween(this.node).forever(tap).start();
  }

  override onDisable() {
    tweens.stopTarget(this.node);
  }
}
