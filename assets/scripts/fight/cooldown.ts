import { fightPace } from "./fight_pace";

/** Counts down on the fight's clock. */
export class Cooldown {
  /** Remaining seconds. */
  left = 0;
  private full = 0;
  private running = false;

  /** Remaining share, from 1 to 0. */
  get fraction() {
    return this.full > 0 ? this.left / this.full : 0;
  }

  start(milliseconds: number) {
    this.left = this.full = Math.max(0, milliseconds / 1000);
    this.running = this.left > 0;
  }

  /** Changes the remaining time. Doesn't restart a cooldown that has run out. */
  change(milliseconds: number) {
    this.left = Math.max(0, this.left + milliseconds / 1000);
    this.full = Math.max(this.full, this.left);
  }

  /** Advances the cooldown. Returns false if it isn't running. */
  step(seconds: number) {
    if (!this.running || fightPace.paused) return false;
    this.left = Math.max(0, this.left - seconds * fightPace.scale);
    this.running = this.left > 0;
    return true;
  }
}
