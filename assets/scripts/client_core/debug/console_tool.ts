import { clock } from "#engine/clock";
import { frameStats } from "#engine/frame_stats";
import { Const } from "#scripts/client_core/modules/const";
import { core } from "#scripts/client_core/modules/core_module";
import "./debug";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { HandlerAbility } from "#scripts/client_core/modules/handler_ability";
import { CoreModuleGenerate } from "#scripts/client_core/modules/module_generate";
import { mixins } from "#scripts/client_core/modules/ts_utils";
import { LogLevel } from "#scripts/client_core/reports/log";
import { Timer } from "#scripts/client_core/time/timer";

/** A line that stays on the console for a while. It replaces an earlier line with the same key. */
export interface ConsoleState {
  key?: string;
  value?: unknown;
  /** Number of seconds for which the line stays. */
  keepTime?: number;
  /** Time when the line was set, in milliseconds of the device's clock. */
  time?: number;
  /** Whether the line begins with the time when it was set. */
  prefixTime?: boolean;
  prefix?: string;
}

/** Status text above the console's lines. Functions registered with `addInfoAssembler` can extend it. */
interface Status {
  info: string;
}

/** Names and types of the global values at one moment. */
interface GlobalsSnapshot {
  tag: string;
  entries: string[];
}

const isState = (value: unknown): value is ConsoleState => typeof value === "object" && value !== null;

/** Number of lines kept for the debug menu. */
const MAX_LOG_LINES = 81;
/** Seconds between two updates of the visible console. */
const UPDATE_SECONDS = 0.2;
/** Multiple of `$warnDrawCall` above which the warning becomes an error. */
const ERROR_FACTOR = 1.5;
/** Key of the handlers that display the console. */
const REFRESH_KEY = "refresh";

/** Controls debug mode, and collects what the testers' console shows. */
export class ConsoleToolClass extends mixins(HandlerAbility)(CoreModuleGenerate("ConsoleTool")) {
  /** Users whose login turns debug mode on. */
  $debugUID: number[] = [];
  /** Users who see the console without debug mode. */
  $debugWinUID: number[] = [];
  /** Password that turns debug mode on when it is typed in. If empty, no password does. */
  $actDWP = "";
  /** More draw calls than this cause a warning. */
  $warnDrawCall = 150;
  /** Maximum width of the console; longer lines wrap. */
  $maxLabelWidth = 400;
  readonly ErrorKey = "【E】";
  readonly WarnKey = "【W】";
  readonly InfoKey = "【I】";
  readonly defaultTime = 60;
  states: ConsoleState[] = [];
  isShown = false;
  private lines: string[] = [];
  private readonly snapshots: GlobalsSnapshot[] = [];

  constructor() {
    super();
    Notifier.listen(FrameEvent.CONSOLE_TOOL_PRINT, this.onPrintEvent, this);
  }

  override onModuleInitEnd() {
    super.onModuleInitEnd();
    const storage = core.getModule("Storage", false);
    if (Number.parseInt(String(storage?.getItem(Const.KEY_OPEN_DEBUG, "0")), 10)) DEBUG_MODEL = true;
    this.updateDebug(DEBUG_MODEL);
  }

  /** Turns debug mode on or off. Without a value, it is on for listed users and otherwise unchanged. */
  updateDebug(on = DEBUG_MODEL || this.isDebugUID()) {
    DEBUG_MODEL = on;
    this.updateShowFPS(Boolean($Global.SHOW_FPS));
    this.updateShowDebug(on);
  }

  updateShowDebug(show = false) {
    this.isShown = show || this.isListed(this.$debugWinUID);
    if (this.isShown) {
      frameStats.startMeasuring();
      Timer.setTimer(this, this.onTick, UPDATE_SECONDS);
    }
    this.refresh();
  }

  updateShowFPS(show: boolean) {
    $Global.SHOW_FPS = show;
    frameStats.show(show);
  }

  /** Whether the player is one of the testers. */
  isDebugUID() {
    return this.isListed(this.$debugUID);
  }

  checkDebugPassWord(text: string) {
    if (!this.$actDWP || text !== this.$actDWP) return undefined;
    this.updateDebug(true);
    return true;
  }

  print(key: unknown, value?: unknown, keepTime = 10, state?: ConsoleState) {
    if (!DEBUG_MODEL) return;
    const time = this.getTimeTag();
    this.addLine(value === undefined ? `${time}:${key}` : `${time}:${key}:${value}`);
    if (value === undefined) this.setState(time, key, keepTime, state);
    else this.setState(String(key), value, keepTime, state);
  }

  printError(key: unknown, value?: unknown, log = true) {
    const line = this.printLevel(this.ErrorKey, key, value, 20);
    if (line && log) this.logE(line);
  }

  printWarn(key: unknown, value?: unknown) {
    this.printLevel(this.WarnKey, key, value, 10);
  }

  printInfo(key: unknown, value?: unknown) {
    this.printLevel(this.InfoKey, key, value, 10);
  }

  /** Adds a line to the debug menu's log and, with `show`, to the console. */
  log(text: string, show = false, keepTime?: number) {
    if (!DEBUG_MODEL) return;
    if (show) this.print(text, undefined, keepTime);
    else this.addLine(`${this.getTimeTag()}:${text}`);
  }

  /** Returns all lines as one text, for the debug menu. */
  getLogTest() {
    return this.lines.map((line) => `\n${line}`).join("");
  }

  /** Adds or replaces a line, or removes it if the value is missing. Also works outside debug mode. */
  setState(...args: [key?: string | ConsoleState, value?: unknown, keepTime?: number, state?: ConsoleState]) {
    const state = args.find(isState) ?? {};
    const [key, value, keepTime] = args.map((arg) => (isState(arg) ? undefined : arg));
    if (key !== undefined) state.key = String(key);
    if (value !== undefined) state.value = value;
    if (keepTime !== undefined) state.keepTime = Number(keepTime);
    if (!state.key) return;
    state.time = clock.now();
    state.keepTime ??= this.defaultTime;
    if (state.prefixTime) state.prefix = this.getTimeTag();
    const at = this.states.findIndex((other) => other.key === state.key);
    if (at < 0) this.states.push(state);
    else if (state.value === undefined || state.value === null) this.states.splice(at, 1);
    else this.states[at] = state;
    this.refresh();
  }

  dropOldStates() {
    const now = clock.now();
    this.states = this.states.filter(({ time = 0, keepTime = 0 }) => now - time <= keepTime * 1000);
  }

  /** Registers a function that can extend the status text in `info`. */
  addInfoAssembler(assemble: (status: Status) => void) {
    this.regHandler(assemble);
  }

  getContentInfo() {
    const errors = core.getModule("ErrorModule", false)?.getErrorCount() ?? 0;
    const assets = core.getModule("Engine", false)?.getCacheAssetsCount() ?? 0;
    const status: Status = { info: errors > 0 ? `error:${errors}\n` : "" };
    status.info += `${assets}, ${frameStats.drawCalls}, ${this.getFPS()}`;
    this.callHandler([status]);
    return status.info;
  }

  getFPS() {
    return frameStats.fps;
  }

  /** Registers a function that is called whenever the console has something new to show. */
  onRefresh(show: () => void) {
    this.regHandler(show, REFRESH_KEY);
  }

  // Snapshots of the global values, for finding leaks

  snapshotGlobalObj(tag: string) {
    if (!DEBUG_MODEL) return;
    const values = globalThis as unknown as Record<string, unknown>;
    const entries = Object.getOwnPropertyNames(globalThis).map(
      (name) => `[${name}-${getType(values, name)}]`,
    );
    this.snapshots.push({ tag: `${this.getTimeTag()}|${tag}`, entries });
  }

  /** Lists the global values that were added since the previous snapshot, for each snapshot. */
  getGlobalObjsText() {
    return this.snapshots
      .map(({ tag, entries }, index) => {
        const before = new Set(this.snapshots[index - 1]?.entries);
        const added = entries.filter((entry) => !before.has(entry));
        return `\n--------------${tag}--------------\n${added.join("\n")}`;
      })
      .join("");
  }

  private onTick() {
    const { drawCalls } = frameStats;
    if (drawCalls > this.$warnDrawCall * ERROR_FACTOR) this.printError("DrawCall过高", drawCalls, false);
    else if (drawCalls > this.$warnDrawCall) this.printWarn("DrawCall过高", drawCalls);
    this.refresh();
  }

  private refresh() {
    this.dropOldStates();
    this.callHandler([], REFRESH_KEY);
  }

  private printLevel(prefix: string, key: unknown, value: unknown, keepTime: number) {
    if (!DEBUG_MODEL) return undefined;
    const time = this.getTimeTag();
    const line = value === undefined ? `${time}:${key}` : `${key}:${value}`;
    this.addLine(line);
    if (value === undefined) this.setState(prefix + time, key, keepTime);
    else this.setState(`${prefix}${key}`, value, keepTime);
    return line;
  }

  private onPrintEvent(line: unknown) {
    if (!Array.isArray(line)) return this.logW("onPrintEvent fail, param invalid: ", line);
    const [key, value, level] = line;
    const shownValue = value || undefined;
    if (level === LogLevel.Error) this.printError(key, shownValue);
    else if (level === LogLevel.Warn) this.printWarn(key, shownValue);
    else if (level === LogLevel.Info) this.printInfo(key, shownValue);
    else this.print(key, value ?? undefined);
  }

  private addLine(line: string) {
    this.lines = [...this.lines, line].slice(-MAX_LOG_LINES);
  }

  private getTimeTag() {
    const now = new Date(clock.now());
    return `[${now.getHours()}:${now.getMinutes()}:${now.getSeconds()}:${now.getMilliseconds()}]`;
  }

  private isListed(users: number[]) {
    const user = core.getModule("UserInfo", false);
    return Boolean(user?.userId) && users.includes(Number(user?.userId));
  }
}

/** Returns the type of a global value. Reading some of them throws. */
function getType(values: Record<string, unknown>, name: string) {
  try {
    return typeof values[name];
  } catch {
    return "unknown";
  }
}

export const ConsoleTool = ConsoleToolClass.initInstance(ConsoleToolClass);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    ConsoleTool: ConsoleToolClass;
  }
}
