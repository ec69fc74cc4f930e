import { toTwoDigits } from "#scripts/client_core/modules/two_digits";
import "#scripts/client_core/modules/macro";
import { clock } from "#engine/clock";
import { PlatformEnum } from "#scripts/client_core/modules/enums";
import { maskSecret } from "#scripts/client_core/modules/secrets";

export enum LogLevel {
  Error = 0,
  Warn = 1,
  Info = 2,
  Debug = 3,
}

/** Called with the arguments of every error, warning and debug line, in release builds too. */
export type LogHook = (args: unknown[]) => void;

const LEVEL_PREFIXES = ["【E】", "【W】", "【I】", "【D】"];
const LEVEL_NAMES = ["Error", "Warn", "Info", "Debug"];

/** Maximum length of a tag. A longer first argument is a message, and isn't remembered. */
let maxTagLength = 20;

/**
 * Whether a tag matches a pattern: "%x" for tags that begin with x, "x%" for those that end with it, "%x%"
 * for those that contain it.
 */
function matchesPattern(pattern: string, tag: string) {
  const hasLeadingPercent = pattern.startsWith("%");
  const hasTrailingPercent = pattern.endsWith("%") && pattern.length > 1;
  const text = pattern.slice(hasLeadingPercent ? 1 : 0, hasTrailingPercent ? -1 : undefined);
  if (hasLeadingPercent && hasTrailingPercent) return tag.includes(text);
  return hasLeadingPercent ? tag.startsWith(text) : tag.endsWith(text);
}

const isPattern = (tag: string) => tag.startsWith("%") || tag.endsWith("%");

function findByPattern(levels: Map<string, LogLevel>, tag: string) {
  for (const [pattern, level] of levels) {
    if (isPattern(pattern) && matchesPattern(pattern, tag)) return level;
  }
  return undefined;
}

export class Logger {
  level = LogLevel.Debug;
  tagLevels = new Map<string, LogLevel>();
  specialTagLevels = new Map<string, LogLevel>();
  /**
   * Level at which the lines of a tag are printed instead of their own, so that they remain visible on a
   * muted console. By tag or pattern. Errors always keep their level.
   */
  tagForceLevelMap = new Map<string, LogLevel>();
  dumpDeep = 5;
  dumpKeyLength = 50;
  // Look the functions up at every call, because tests and crash reporters replace them.
  logFuncs: ((line: string, ...styles: string[]) => void)[] = [
    (...line) => console.error(...line),
    (...line) => console.warn(...line),
    (...line) => console.info(...line),
    (...line) => console.log(...line),
  ];
  logCustom?: LogHook;

  e(...args: unknown[]) {
    this.callHook(args);
    this.print(LogLevel.Error, args);
  }

  w(...args: unknown[]) {
    this.callHook(args);
    if (DEBUG_MODEL) this.print(LogLevel.Warn, args);
  }

  i(...args: unknown[]) {
    if (DEBUG_MODEL) this.print(LogLevel.Info, args);
  }

  d(...args: unknown[]) {
    this.callHook(args);
    if (DEBUG_MODEL) this.print(LogLevel.Debug, args);
  }

  step(...args: unknown[]) {
    this.i("[Framework]", "############", ...args);
  }

  /** Logs a call of a function that this platform doesn't support. */
  ni(...args: unknown[]) {
    this.i(...args, "Not implemented ！");
  }

  log(level: LogLevel, args: unknown[]) {
    if (level === LogLevel.Error) this.e(...args);
    else if (level === LogLevel.Warn) this.w(...args);
    else if (level === LogLevel.Info) this.i(...args);
    else this.d(...args);
  }

  setLevel(level: LogLevel) {
    this.level = level;
  }

  promote(level = this.level) {
    this.level = level >= LogLevel.Debug ? LogLevel.Error : level + 1;
    return this.level;
  }

  demote(level = this.level) {
    this.level = level <= LogLevel.Error ? LogLevel.Debug : level - 1;
    return this.level;
  }

  getLevelText(level = this.level) {
    return LEVEL_NAMES[level];
  }

  setTagLevel(tag: string, level = this.level) {
    if (DEBUG_MODEL) maxTagLength = Math.max(maxTagLength, tag.length);
    (isPattern(tag) ? this.specialTagLevels : this.tagLevels).set(tag, level);
  }

  setLevelWithTags(tags: Map<string, unknown>, level: LogLevel) {
    for (const tag of [...tags.keys()]) this.setTagLevel(tag, level);
  }

  getTagLevel(tag: string): LogLevel | undefined {
    const level = this.tagLevels.get(tag) ?? findByPattern(this.specialTagLevels, tag);
    // Remember the tag, so that it can be switched individually in the debug menu.
    if (level === undefined && DEBUG_MODEL && tag.length <= maxTagLength) this.tagLevels.set(tag, this.level);
    return level;
  }

  setTagForceLevel(tag: string, level: LogLevel | -1) {
    if (level === -1) this.tagForceLevelMap.delete(tag);
    else this.tagForceLevelMap.set(tag, level);
  }

  getForceLevel<T>(tag: string, fallback: T): LogLevel | T {
    return this.tagForceLevelMap.get(tag) ?? findByPattern(this.tagForceLevelMap, tag) ?? fallback;
  }

  setCustomFunc(hook: LogHook | undefined) {
    this.logCustom = hook;
  }

  unlimited() {
    this.dumpDeep = 100;
    this.dumpKeyLength = 99999;
  }

  getDateStr() {
    const now = new Date(clock.now());
    const time = [now.getHours(), now.getMinutes(), now.getSeconds()].map(toTwoDigits).join(":");
    return `【${time}:${now.getMilliseconds()}】`;
  }

  dump(...args: unknown[]) {
    return args.map((arg) => ` ${this.toText(arg)}`).join("");
  }

  private callHook(args: unknown[]) {
    if (!this.logCustom) return;
    try {
      this.logCustom(args);
    } catch (error) {
      console.error(error);
    }
  }

  private print(level: LogLevel, args: unknown[]) {
    const tag = this.toText(args[0]);
    const printLevel = level === LogLevel.Error ? level : this.getForceLevel(tag, level);
    if (printLevel > Math.min(this.level, this.getTagLevel(tag) ?? this.level)) return;
    const line = LEVEL_PREFIXES[printLevel] + this.getDateStr() + this.dump(...args);
    if (printLevel === LogLevel.Info && $platform === PlatformEnum.WebTest) {
      this.logFuncs[printLevel](`%c${line}`, "color: #2a6fdb");
    } else {
      this.logFuncs[printLevel](line);
    }
  }

  private toText(value: unknown): string {
    if (value === null || value === undefined) return String(value);
    if (typeof value === "string" || typeof value === "number" || typeof value === "boolean")
      return `${value}`;
    if (typeof value !== "object") return `$${typeof value}`;
    if (value instanceof Error) return `${value.name}\n${value.message}\n${value.stack}`;
    try {
      const json = JSON.stringify(value, maskSecret);
      if (json !== undefined) return json;
    } catch {
      // Walk through a value that contains a cycle, or something that JSON doesn't support.
    }
    return this.dumpValue(value, this.dumpDeep);
  }

  private dumpValue(value: unknown, depth: number): string {
    if (typeof value !== "object" || value === null || value instanceof Error) return this.toText(value);
    const isList = Array.isArray(value);
    if (depth <= 0) return isList ? "$Array" : "$Object";
    let text = isList ? "[" : "{";
    let count = 0;
    for (const key of Object.keys(value)) {
      if (count++ >= this.dumpKeyLength + 2) {
        text += "...";
        break;
      }
      text += `${isList ? "" : `${key}:`}${this.dumpEntry(value, key, depth)},`;
    }
    return text + (isList ? "]" : "}");
  }

  private dumpEntry(holder: object, key: string, depth: number) {
    try {
      return this.dumpValue(maskSecret(key, (holder as Record<string, unknown>)[key]), depth - 1);
    } catch {
      return "$Object";
    }
  }
}

export const Log = new Logger();

/** Lets a class log under its own tag, and mute it together with the tags of its members. */
export class LogAbility {
  declare _TAG: string;
  declare _logTags?: string[];
  declare $openLog: boolean;

  logD(...args: unknown[]) {
    Log.d(this._TAG, ...args);
  }

  logI(...args: unknown[]) {
    Log.i(this._TAG, ...args);
  }

  logW(...args: unknown[]) {
    Log.w(this._TAG, ...args);
  }

  logE(...args: unknown[]) {
    Log.e(this._TAG, ...args);
  }

  addIncludeTags(tags: string | string[]) {
    this._logTags = [...new Set([...(this._logTags ?? []), ...[tags].flat()])];
  }

  updateLog(open = this.$openLog ?? true) {
    if (open) this.openLog();
    else this.closeLog();
  }

  openLog() {
    this.setLogLevel(LogLevel.Debug);
  }

  closeLog() {
    this.setLogLevel(LogLevel.Error);
  }

  private setLogLevel(level: LogLevel) {
    for (const tag of [this._TAG, ...(this._logTags ?? [])]) Log.setTagLevel(tag, level);
  }
}
