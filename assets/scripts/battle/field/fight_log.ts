/*
 * Prints fight traces to the console behind one shared flag, each stamped with the engine clock's
 * time.
 */
import { clock } from "#engine/clock";

const pad = (value: number, digits = 2) => String(value).padStart(digits, "0");

/** The battle's trace log. Off by default, because a fight writes thousands of lines. */
export const FightLog = {
  Tag: "[Fight]",
  enableFLog: false,

  enableLog(on: boolean) {
    FightLog.enableFLog = on;
  },

  // Callers still evaluate the arguments while logging is off.
  d(...details: unknown[]) {
    if (FightLog.enableFLog) console.log(FightLog.getDateStr(), FightLog.Tag, ...details);
  },

  // Errors are dropped too while the flag is off.
  e(...details: unknown[]) {
    if (FightLog.enableFLog) console.error(FightLog.getDateStr(), FightLog.Tag, ...details);
  },

  getDateStr() {
    const now = new Date(clock.now());
    const time = [now.getHours(), now.getMinutes(), now.getSeconds()].map((part) => pad(part)).join(":");
    // Local time 9:05:07 with 42 ms gives 【09:05:07:042】.
    return `【${time}:${pad(now.getMilliseconds(), 3)}】`;
  },
};
