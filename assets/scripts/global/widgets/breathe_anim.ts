import { Component, component } from "#engine/component";
import { type Tween, tween } from "#engine/tween";

const GROWTH = 1.14;
/** Seconds in which the node grows or shrinks once. */
const BREATH = 0.5;

/** Makes its node grow and shrink, to show that something is waiting there. */
@component("breathe_anim")
export class BreatheAnim extends Component {
  private breathing: Tween | undefined = undefined;
  private rest = 1;

  play() {
    if (this.breathing) return;
    const { node } = this;
    this.rest = node.scale;
    const breath = tween(node)
      .to(BREATH, { scale: this.rest * GROWTH }, { easing: "sineInOut" })
      .to(BREATH, { scale: this.rest }, { easing: "sineInOut" });
    this.breathing = tween(node).forever(breath).start() as Tween;
  }

  stop() {
    if (!this.breathing) return;
    this.breathing.stop();
    this.breathing = undefined;
    this.node.scale = this.rest;
  }

  override onDestroy() {
    this.stop();
  }
}
