import { Component, component } from "#engine/component";

/** Shakes its node from side to side, however else it moves meanwhile. */
@component("shake_anim")
export class ShakeAnim extends Component {
  private reach = 0;
  private length = 0;
  private swings = 0;
  private passed = 0;
  /** How far the shaking has put the node aside. */
  private aside = 0;

  /** Shakes anew: how far at first, for how many seconds, and how many swings there are in one. */
  play(reach = 10, seconds = 0.3, swings = 15) {
    this.reach = reach;
    this.length = seconds;
    this.swings = swings;
    this.passed = 0;
  }

  override update(seconds: number) {
    if (this.passed >= this.length) return;
    this.passed += seconds;
    const left = Math.max(0, 1 - this.passed / this.length);
    this.move(this.reach * left * Math.sin(this.passed * this.swings * 2 * Math.PI));
  }

  override onDisable() {
    this.passed = this.length;
    this.move(0);
  }

  private move(aside: number) {
    this.node.x += aside - this.aside;
    this.aside = aside;
  }
}
