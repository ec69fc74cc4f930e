import { scheduler } from "#engine/scheduler";
import { core } from "#scripts/client_core/modules/core_module";

/** Seconds, as a number or as a value of the time types. */
export type Duration = number | { readonly sec: number };

const inSeconds = (duration: Duration) => (typeof duration === "number" ? duration : duration.sec);

/** Calls a handler of an owner after a while, or again and again. Each pair of the two has one timer. */
export class TimerClass {
  /**
   * Repeats for ever without `repeat`; 0 stands for a single call. The first call comes after `delay`, or
   * after the first interval when there is none. The handler gets the seconds since the call before.
   */
  setTimer<Owner extends object>(
    owner: Owner,
    handler: (this: Owner, seconds: number) => void,
    interval: Duration,
    repeat?: number | null,
    delay: Duration = 0,
  ) {
    const every = inSeconds(interval);
    const calls = (repeat ?? Number.POSITIVE_INFINITY) + 1;
    // Screens set their timer anew with every refresh. Begun anew as well, it might never come to its end.
    if (calls === Number.POSITIVE_INFINITY && scheduler.rhythmOf(owner, handler) === every) return;
    scheduler.schedule(owner, handler, {
      interval: every,
      repeat: calls,
      delay: inSeconds(delay) > 0 ? inSeconds(delay) : undefined,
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
