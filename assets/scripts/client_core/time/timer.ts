import { Component } from "#engine/component";
import { scheduler } from "#engine/scheduler";
import { core } from "#scripts/client_core/modules/core_module";

/** Seconds, as a number or as a value of the time types. */
export type Duration = number | { readonly sec: number };

type Handler = (seconds: number) => void;

const inSeconds = (duration: Duration) => (typeof duration === "number" ? duration : duration.sec);

/** Calls a handler of an owner after a while, or again and again. Each pair of the two has one timer. */
export class TimerClass {
  /** The interval of each timer that goes on until it is cancelled. */
  private readonly lasting = new WeakMap<object, Map<Handler, number>>();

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
    // A late answer can still ask for a timer when its screen is gone.
    if (owner instanceof Component && !owner.isValid) return;
    const every = inSeconds(interval);
    const lasts = (repeat ?? Number.POSITIVE_INFINITY) === Number.POSITIVE_INFINITY;
    // Screens set their timer anew with every refresh. Begun anew as well, it might never come to its end.
    if (lasts && this.isScheduledTimer(owner, handler) && this.lasting.get(owner)?.get(handler) === every)
      return;
    this.remember(owner, handler, lasts ? every : undefined);
    scheduler.schedule(owner, handler, {
      interval: every,
      repeat: lasts ? undefined : (repeat ?? 0) + 1,
      delay: inSeconds(delay) > 0 ? inSeconds(delay) : undefined,
    });
  }

  cancelTimer<Owner extends object>(owner: Owner, handler: (this: Owner, seconds: number) => void) {
    this.remember(owner, handler, undefined);
    scheduler.unschedule(owner, handler);
  }

  isScheduledTimer<Owner extends object>(owner: Owner, handler: (this: Owner, seconds: number) => void) {
    return scheduler.isScheduled(owner, handler);
  }

  private remember(owner: object, handler: Handler, interval: number | undefined) {
    const own = this.lasting.get(owner);
    if (interval === undefined) own?.delete(handler);
    else if (own) own.set(handler, interval);
    else this.lasting.set(owner, new Map([[handler, interval]]));
  }
}

export const Timer = new TimerClass();

core.setModule("Timer", Timer);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    Timer: TimerClass;
  }
}
