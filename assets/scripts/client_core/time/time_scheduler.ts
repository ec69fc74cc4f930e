import { type EventName, FrameEvent, regEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ServerTime } from "./server_time";
import { TIME_ONE_HOUR_SEC } from "./time_const";
import { Timestamp } from "./time_type";
import { Timer } from "./timer";

@regEvent("TimeScheduler")
class TimeSchedulerEvents {
  /** Another hour of the server's clock. */
  TIME_HOURLY: EventName<[]>;
  /** A new day of the server's clock. */
  TIME_ZERO: EventName<[]>;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends TimeSchedulerEvents {}
}

const startOf = (hour: number) => Timestamp.createWithS(hour * TIME_ONE_HOUR_SEC);

/** Tells of new hours and new days, so that whatever opens or ends with them looks at the clock again. */
class TimeSchedulerClass {
  /** The hour that was told last, counted from the beginning of time. */
  private hour = 0;

  /** Each hall that opens starts it; it goes on as it was. */
  init() {
    if (Timer.isScheduledTimer(this, this.look)) return;
    this.hour = this.currentHour();
    Timer.setTimer(this, this.look, 1);
  }

  /** Begins with its second second: in the first one, what ends or begins with the hour hasn't done so yet. */
  private currentHour() {
    return Math.floor((ServerTime.getServerTime() - 1) / TIME_ONE_HOUR_SEC);
  }

  private look() {
    const [before, now] = [this.hour, this.currentHour()];
    // A heartbeat can set the clock back a little just after the full hour, which then comes once more.
    if (now === before || now === before - 1) return;
    this.hour = now;
    // Also after a device's clock that ran ahead for a moment: what ended by it may go on after all.
    Notifier.trigger(FrameEvent.TIME_HOURLY);
    if (now < before) return;
    if (ServerTime.getDiffDays(startOf(before), startOf(now)) > 0) Notifier.trigger(FrameEvent.TIME_ZERO);
  }
}

export const TimeScheduler = new TimeSchedulerClass();
