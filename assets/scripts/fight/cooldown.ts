import { fightPace } from "./fight_pace";

/** A cooldown on the screen. It follows the speed of the fight and pauses with it. */
export class Cooldown {
  /** Remaining seconds. */
  secondsLeft = 0;
  private totalSeconds = 0;
  private isRunning = false;

  /** Remaining share, from 1 to 0. */
  get fractionLeft() {
    return this.totalSeconds > 0 ? this.secondsLeft / this.totalSeconds : 0;
  }

  start(milliseconds: number) {
    this.secondsLeft = this.totalSeconds = Math.max(0, milliseconds / 1000);
    this.isRunning = this.secondsLeft > 0;
  }

  /** Changes the remaining time. Doesn't restart a cooldown that has run out. */
  change(milliseconds: number) {
    this.secondsLeft = Math.max(0, this.secondsLeft + milliseconds / 1000);
    this.totalSeconds = Math.max(this.totalSeconds, this.secondsLeft);
  }

  /** Advances the cooldown. Returns false if it isn't running, or if the fight is paused. */
  advance(seconds: number) {
    if (!this.isRunning || fightPace.isPaused) return false;
    this.secondsLeft = Math.max(0, this.secondsLeft - seconds * fightPace.scale);
    this.isRunning = this.secondsLeft > 0;
    return true;
  }
}
