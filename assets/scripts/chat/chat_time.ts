import { formatDate } from "#scripts/client_core/time/date_format";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { type MessageInfo, timeOf } from "#scripts/commons/chat/im_models";

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

const FULL = "MM/DD  HH:mm";

/** The time of the device's own zone: people talk by the clock on their wall. */
export const formatTime = (pattern: string, milliseconds: number) =>
  formatDate(pattern.replace("HH", "hh"), new Date(milliseconds));

/** What stands above a message, as a text of keys; nothing soon after the one before. */
export function timeLine(before: MessageInfo | undefined, message: MessageInfo, gap: number) {
  const time = timeOf(message);
  if (!before) return formatTime(FULL, time);
  if (time - timeOf(before) <= gap * MINUTE) return undefined;
  const age = ServerTime.getServerTimeMS() - time;
  const minutes = Math.floor(age / MINUTE);
  if (age <= HOUR) return minutes > 0 ? `${minutes} i18n_12051` : "i18n_643";
  return formatTime(age <= DAY ? "HH:mm" : FULL, time);
}
