import { Component, component } from "#engine/component";
import { type Tween, tween } from "#engine/tween";

const GROWTH = 1.14;
/** Seconds of half a breath. */
const BREATH = 0.5;

/** Lets its node swell and shrink, to say that something waits there. */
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
