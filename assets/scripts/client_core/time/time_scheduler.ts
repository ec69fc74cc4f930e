import { type EventName, FrameEvent, regEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ServerTime } from "./server_time";
import { TIME_ONE_HOUR_SEC } from "./time_const";
import { Timestamp } from "./time_type";
import { Timer } from "./timer";

@regEvent("TimeScheduler")
class TimeSchedulerEvents {
  /** The server's clock has reached a new hour, or was set back by hours. */
  TIME_HOURLY: EventName;
  /** A new day of the server's clock has begun. */
  TIME_ZERO: EventName;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends TimeSchedulerEvents {}
}

const getHourStart = (hour: number) => Timestamp.createWithS(hour * TIME_ONE_HOUR_SEC);

/**
 * Triggers an event when a new hour or day has begun, so that everything that opens or ends then checks the
 * time again.
 */
class TimeSchedulerClass {
  /** Last reported hour, counted from the Unix epoch. */
  private hour = 0;

  /** Starts the scheduler unless it is already running. Called each time the hall opens. */
  init() {
    if (Timer.isScheduledTimer(this, this.check)) return;
    this.hour = this.getCurrentHour();
    Timer.setTimer(this, this.check, 1);
  }

  /**
   * Returns the current hour. It counts from one second past the full hour, because changes on the hour
   * aren't visible before that.
   */
  private getCurrentHour() {
    return Math.floor((ServerTime.getServerTime() - 1) / TIME_ONE_HOUR_SEC);
  }

  private check() {
    const before = this.hour;
    const currentHour = this.getCurrentHour();
    // A heartbeat may set the clock back slightly just after the full hour. Don't report that hour twice.
    if (currentHour === before || currentHour === before - 1) return;
    this.hour = currentHour;
    // Also report an earlier hour: if the device's clock was ahead for a moment, something that seemed to
    // have ended may still go on.
    Notifier.trigger(FrameEvent.TIME_HOURLY);
    if (currentHour < before) return;
    if (ServerTime.getDiffDays(getHourStart(before), getHourStart(currentHour)) > 0)
      Notifier.trigger(FrameEvent.TIME_ZERO);
  }
}

export const TimeScheduler = new TimeSchedulerClass();
