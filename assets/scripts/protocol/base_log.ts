import { clock } from "#engine/clock";

type Level = "d" | "i" | "w" | "e";
type LogLine = (tag: string, ...args: unknown[]) => void;

const CONSOLE_METHODS = { d: "log", i: "info", w: "warn", e: "error" } as const;

/**
 * Logger of the code in `battle/client`. It can write to the console itself, because headless clients run
 * without the framework.
 */
export const BaseLog = {
  Tag: "[BaseLog]",
  enableFLog: true,
  /** Logger of the app. If it is set, it receives all lines, so that its levels and filters apply. */
  logger: undefined as Record<Level, LogLine> | undefined,

  enableLog(on: boolean) {
    BaseLog.enableFLog = on;
  },

  d(...args: unknown[]) {
    write("d", args);
  },

  i(...args: unknown[]) {
    write("i", args);
  },

  w(...args: unknown[]) {
    write("w", args);
  },

  e(...args: unknown[]) {
    write("e", args);
  },

  getDateStr() {
    return `【${BaseLog.dateFtt("hh:mm:ss:S", new Date(clock.now()))}】`;
  },

  /**
   * Formats a date: "y" year, "M" month, "d" day, "h" hour, "m" minute, "s" second, "q" quarter, "S"
   * milliseconds. A single letter gives three digits, two or more give two digits. A year has as many digits
   * as letters.
   */
  dateFtt(format: string, date: Date) {
    const year = String(date.getFullYear());
    const values: [letter: RegExp, value: number][] = [
      [/M+/, date.getMonth() + 1],
      [/d+/, date.getDate()],
      [/h+/, date.getHours()],
      [/m+/, date.getMinutes()],
      [/s+/, date.getSeconds()],
      [/q+/, Math.floor(date.getMonth() / 3) + 1],
      [/S+/, date.getMilliseconds()],
    ];
    const withYear = format.replace(/y+/, (run) => year.slice(-run.length));
    return values.reduce(
      (text, [letter, value]) => text.replace(letter, (run) => formatDigits(value, run)),
      withYear,
    );
  },
};

function formatDigits(value: number, run: string) {
  const count = run.length === 1 ? 3 : 2;
  return String(value).padStart(count, "0").slice(-count);
}

function write(level: Level, args: unknown[]) {
  if (!BaseLog.enableFLog) return;
  if (BaseLog.logger) BaseLog.logger[level](BaseLog.Tag, ...args);
  else console[CONSOLE_METHODS[level]](BaseLog.getDateStr(), BaseLog.Tag, ...args);
}
