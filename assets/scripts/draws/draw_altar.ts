import { Component, component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";

/** Duration of the fade-in of the light behind the prize, in seconds. */
const FADE_IN_SECONDS = 1;

/** The prize on a pool's altar. It pulses, and trembles and jumps for a draw. */
@component("draw_altar")
export class DrawAltar extends Component {
  override onEnable() {
    this.fadeIn();
    this.reset();
  }

  override onDisable() {
    tweens.stopTarget(this.light);
    this.stop();
  }

  fadeIn() {
    const { light } = this;
    tweens.stopTarget(light);
    light.opacity = 0;
    tween(light).to(FADE_IN_SECONDS, { opacity: 255 }).start();
  }

  /** Plays the animation of a draw: the prize rises, trembles, and jumps up in a flash. */
  playDraw() {
    this.stop();
    const { prize, flash } = this;
    const shake = tween(prize).to(0.05, { angle: 7 }).to(0.1, { angle: -7 }).to(0.05, { angle: 0 });
    tween(prize)
      .to(0.2, { scaleX: 1.12, scaleY: 0.86 }, { easing: "quadOut" })
      .to(0.18, { scaleX: 0.94, scaleY: 1.1, y: 46 }, { easing: "quadOut" })
      .repeat(4, shake)
      .to(0.16, { scaleX: 1.4, scaleY: 1.4 }, { easing: "quadIn" })
      .start();
    flash.opacity = 0;
    flash.active = true;
    tween(flash).delay(0.8).to(0.4, { opacity: 255, scale: 3.4 }, { easing: "quadIn" }).start();
  }

  reset() {
    this.stop();
    const { prize, flash } = this;
    flash.active = false;
    flash.scale = 1;
    prize.angle = 0;
    prize.scaleX = prize.scaleY = 1;
    prize.y = 0;
    const pulse = tween(prize)
      .to(0.9, { scaleX: 1.03, scaleY: 0.97 }, { easing: "sineInOut" })
      .to(0.9, { scaleX: 0.98, scaleY: 1.03 }, { easing: "sineInOut" });
    tween(prize).forever(pulse).start();
  }

  private get light() {
    return this.node.find("light") as Node;
  }

  private get prize() {
    return this.node.find("prize") as Node;
  }

  private get flash() {
    return this.node.find("flash") as Node;
  }

  private stop() {
    for (const node of [this.prize, this.flash]) tweens.stopTarget(node);
  }
}
