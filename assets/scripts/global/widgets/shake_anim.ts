import { Component, component } from "#engine/component";

/** Shakes its node from side to side, in addition to any other movement. */
@component("shake_anim")
export class ShakeAnim extends Component {
  private reach = 0;
  private length = 0;
  private swings = 0;
  private passed = 0;
  /** Current offset of the node caused by the shaking. */
  private offset = 0;

  /** Starts to shake: the initial distance, the duration in seconds, and the number of swings per second. */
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

  private move(offset: number) {
    this.node.x += offset - this.offset;
    this.offset = offset;
  }
}
