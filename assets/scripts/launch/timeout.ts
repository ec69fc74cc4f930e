import { scheduler } from "#engine/scheduler";

/** One thing that is to happen after a while. Started again, it begins anew: there is never a second one. */
export class Timeout {
  private action = () => {};

  get pending() {
    return scheduler.isScheduled(this, this.run);
  }

  /** Without an action it is only `pending` for that long. */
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
