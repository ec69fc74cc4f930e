import { clock } from "#engine/clock";
import { Log, LogLevel } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { callHost } from "./and_bridge";
import { UserInfo } from "./user_info";

/** Number of leading characters that are compared: lines that begin alike count as the same line. */
const PREFIX_LENGTH = 5;
const MAX_KEYS = 1000;
/** Minimum number of milliseconds before the same line is sent again. */
const REPEAT_WINDOW_MS = 5;
const MAX_LINE_LENGTH = 290;

/** Monotonic time when a line was last sent, in milliseconds, by its leading characters. */
const lastLogStr = new Map<string, number>();

/** Sends errors, warnings and debug lines to the phone app, which keeps them for crash reports. */
export function sendLogsToHost() {
  Log.setCustomFunc((args) => {
    if (!(Number.parseInt(SystemInfo.appVersion, 10) >= SystemInfo.buglyLogVer)) return;
    const [tag] = args;
    const level = typeof tag === "string" ? Log.getTagLevel(tag) : Log.level;
    if (level !== undefined && level < LogLevel.Debug) return;
    const line = Log.dump(...args);
    const key = line.slice(0, PREFIX_LENGTH);
    const now = clock.steady();
    if (now - (lastLogStr.get(key) ?? Number.NEGATIVE_INFINITY) < REPEAT_WINDOW_MS) return;
    if (lastLogStr.size > MAX_KEYS) lastLogStr.clear();
    lastLogStr.set(key, now);
    nativeLog((UserInfo.userId || "") + line.slice(0, MAX_LINE_LENGTH), "debug");
  });
}

function nativeLog(text: string, level: string) {
  try {
    callHost("nativeLog", text, level);
  } catch {
    // A line that can't be sent must not cause another error.
  }
}
