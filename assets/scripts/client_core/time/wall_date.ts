import { Log } from "#scripts/client_core/reports/log";
import { TIME_ONE_HOUR_MSEC } from "./time_const";
import { Timestamp } from "./time_type";

/**
 * A date that shows the time in a given zone, wherever the device is. Internally the time is shifted by the
 * zone's offset, so a `WallDate` can be read, but not changed or used as an instant.
 */
export class WallDate extends Date {
  static {
    for (const name of Object.getOwnPropertyNames(Date.prototype)) {
      if (name.startsWith("set")) Object.defineProperty(WallDate.prototype, name, { value: refuseChange });
    }
  }

  constructor(instant: Timestamp, zone: number) {
    super(instant.msec + zone * TIME_ONE_HOUR_MSEC);
  }

  override getFullYear() {
    return this.getUTCFullYear();
  }

  override getMonth() {
    return this.getUTCMonth();
  }

  override getDate() {
    return this.getUTCDate();
  }

  override getDay() {
    return this.getUTCDay();
  }

  override getHours() {
    return this.getUTCHours();
  }

  override getMinutes() {
    return this.getUTCMinutes();
  }

  override getSeconds() {
    return this.getUTCSeconds();
  }

  override getMilliseconds() {
    return this.getUTCMilliseconds();
  }

  override getTime() {
    Log.e("此方法 Date 类禁止调用 getTime!请使用其他API实现功能！");
    return 0;
  }
}

function refuseChange() {
  // Log the error three times, so that it stands out.
  for (let i = 0; i < 3; i++) Log.e("Date禁止调用set开头的方法!请使用其他API实现功能！");
}

/** Converts a date string to a format that all browsers support. */
const toParsable = (text: string) => text.slice(0, 19).replaceAll("-", "/");

/** Parses a date string in the device's time zone. */
export const parseLocalDate = (text: string) => new Date(toParsable(text));

/** Parses a date string such as "2023-04-06 05:00:00" in the given time zone. */
export function parseDateInZone(text: string, zone: number) {
  return new Timestamp(Date.parse(`${toParsable(text)} UTC`) - zone * TIME_ONE_HOUR_MSEC);
}
