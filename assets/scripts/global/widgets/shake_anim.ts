import { Component, component } from "#engine/component";

/** Shakes its node from side to side, in addition to any other movement. */
@component("shake_anim")
export class ShakeAnim extends Component {
  private maxOffset = 0;
  private duration = 0;
  private swingsPerSecond = 0;
  private elapsedSeconds = 0;
  /** Current offset of the node caused by the shaking. */
  private offset = 0;

  /** Starts to shake, at first by `distance` to each side. `frequency` is the number of swings per second. */
  play(distance = 10, seconds = 0.3, frequency = 15) {
    this.maxOffset = distance;
    this.duration = seconds;
    this.swingsPerSecond = frequency;
    this.elapsedSeconds = 0;
  }

  override update(seconds: number) {
    if (this.elapsedSeconds >= this.duration) return;
    this.elapsedSeconds += seconds;
    const remaining = Math.max(0, 1 - this.elapsedSeconds / this.duration);
    this.move(
      this.maxOffset * remaining * Math.sin(this.elapsedSeconds * this.swingsPerSecond * 2 * Math.PI),
    );
  }

  override onDisable() {
    this.elapsedSeconds = this.duration;
    this.move(0);
  }

  private move(offset: number) {
    this.node.x += offset - this.offset;
    this.offset = offset;
  }
}
