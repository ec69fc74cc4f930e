import { I18N } from "#scripts/client_core/texts/i18n";
import { getMonthDayFormat } from "#scripts/client_core/texts/month_and_day";
import { formatDate } from "#scripts/client_core/time/date_format";
import { ServerTime } from "#scripts/client_core/time/server_time";
import {
  TIME_ONE_DAY_MSEC,
  TIME_ONE_HOUR_MSEC,
  TIME_ONE_MIN_MSEC,
} from "#scripts/client_core/time/time_const";
import { getMessageTime, type MessageInfo } from "#scripts/commons/chat/im_models";

const getDateTimePattern = () => `${getMonthDayFormat("/")}  HH:mm`;

/** Formats a time in the device's time zone, because players go by their own clocks. */
export const formatTime = (pattern: string, milliseconds: number) =>
  formatDate(pattern.replace("HH", "hh"), new Date(milliseconds));

/** Text for the time above a message; undefined if the previous message is less than `gap` minutes older. */
export function getTimeStr(before: MessageInfo | undefined, message: MessageInfo, gap = 10) {
  const time = getMessageTime(message);
  if (!before) return formatTime(getDateTimePattern(), time);
  if (time - getMessageTime(before) <= gap * TIME_ONE_MIN_MSEC) return undefined;
  const ageMs = ServerTime.getServerTimeMS() - time;
  const minutes = Math.floor(ageMs / TIME_ONE_MIN_MSEC);
  // Remove the space with which this text starts in some languages.
  const ago = I18N.getCfgString("i18n_12051").trimStart();
  if (ageMs <= TIME_ONE_HOUR_MSEC) return minutes > 0 ? `${minutes} ${ago}` : "i18n_643";
  return formatTime(ageMs <= TIME_ONE_DAY_MSEC ? "HH:mm" : getDateTimePattern(), time);
}
