import { scheduler } from "#engine/scheduler";
import { core } from "#scripts/client_core/modules/core_module";

/** Seconds, as a number, a `Second` or a `Timestamp`. */
export type Duration = number | { readonly sec: number };

const toSeconds = (duration: Duration) => (typeof duration === "number" ? duration : duration.sec);

/** Calls a method of an owner once or repeatedly. Each pair of owner and method has one timer. */
export class TimerClass {
  /**
   * Starts a timer. Without `repeat` it repeats forever; with 0 there is a single call. The first call
   * happens after `delay`, or after one interval if there is none. The handler receives the interval or, if
   * that is 0, the seconds since the last frame.
   */
  setTimer<Owner extends object>(
    owner: Owner,
    handler: (this: Owner, seconds: number) => void,
    interval: Duration,
    repeat?: number | null,
    delay: Duration = 0,
  ) {
    const intervalSeconds = toSeconds(interval);
    const calls = (repeat ?? Number.POSITIVE_INFINITY) + 1;
    // Don't restart a running timer. Screens set their timers again with every refresh, so they might never
    // fire.
    if (calls === Number.POSITIVE_INFINITY && scheduler.getInterval(owner, handler) === intervalSeconds)
      return;
    scheduler.schedule(owner, handler, {
      interval: intervalSeconds,
      repeat: calls,
      delay: toSeconds(delay) > 0 ? toSeconds(delay) : undefined,
    });
  }

  cancelTimer<Owner extends object>(owner: Owner, handler: (this: Owner, seconds: number) => void) {
    scheduler.unschedule(owner, handler);
  }

  isScheduledTimer<Owner extends object>(owner: Owner, handler: (this: Owner, seconds: number) => void) {
    return scheduler.isScheduled(owner, handler);
  }
}

export const Timer = new TimerClass();

core.setModule("Timer", Timer);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    Timer: TimerClass;
  }
}
