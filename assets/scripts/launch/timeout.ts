import { scheduler } from "#engine/scheduler";

/** Runs an action once after a delay. A second start replaces the first, so there is never more than one. */
export class Timeout {
  private action = () => {};

  get isPending() {
    return scheduler.isScheduled(this, this.run);
  }

  /** Starts the delay. Without an action, only `isPending` is affected. */
  start(seconds: number, action = () => {}) {
    this.action = action;
    scheduler.once(this, this.run, seconds);
  }

  cancel() {
    scheduler.unschedule(this, this.run);
  }

  private run() {
    this.action();
  }
}
