import { Component, component } from "#engine/component";
import { type Tween, tween } from "#engine/tween";

const GROWTH_FACTOR = 1.14;
const HALF_CYCLE_SECONDS = 0.5;

/** Makes its node grow and shrink, to draw the player's attention to it. */
@component("breathe_anim")
export class BreatheAnim extends Component {
  private breathing: Tween | undefined = undefined;
  private restScale = 1;

  play() {
    if (this.breathing) return;
    const { node } = this;
    this.restScale = node.scale;
    const breath = tween(node)
      .to(HALF_CYCLE_SECONDS, { scale: this.restScale * GROWTH_FACTOR }, { easing: "sineInOut" })
      .to(HALF_CYCLE_SECONDS, { scale: this.restScale }, { easing: "sineInOut" });
    this.breathing = tween(node).forever(breath).start() as Tween;
  }

  stop() {
    if (!this.breathing) return;
    this.breathing.stop();
    this.breathing = undefined;
    this.node.scale = this.restScale;
  }

  override onDestroy() {
    this.stop();
  }
}
