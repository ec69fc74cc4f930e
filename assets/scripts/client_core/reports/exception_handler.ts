/*
 * Turns events about script errors, registered problems and failed payments into chat messages and
 * log uploads. `onModuleInitStart` binds one handler to each event; a handler builds its text and
 * passes it to the chat functions, to `GALog` or to both. Script errors and registered problems
 * share one time limit through `lastReportTime`, so either can hold back the other, while special
 * and payment reports depend only on their own settings. Performance events are just counted, and
 * the counts travel in the header of a later script error report.
 */
import { clock } from "#engine/clock";
import { ConsoleTool } from "#scripts/client_core/debug/console_tool";
import { Debug } from "#scripts/client_core/debug/debug";
import { type EventName, type ExceptionInfo, FrameEvent, regEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { ComUtils } from "#scripts/client_core/modules/com_utils";
import { core } from "#scripts/client_core/modules/core_module";
import { Engine } from "#scripts/client_core/modules/engine";
import { maskSecret } from "#scripts/client_core/modules/secrets";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { TIME_ONE_MIN_MSEC, TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { Timer } from "#scripts/client_core/time/timer";
import { ErrorModuleCreate, ErrorModules } from "./error_module";
import { chooseChat, sendLink, sendText } from "./error_robot";
import { GALog } from "./ga_log";

/**
 * How a registered problem is reported. Two names are swapped: `DingtalkText` posts a link to the chat, and
 * `DingtalkLink` a text.
 */
export enum ErrorReportType {
  LogLocal = 0,
  LogServer = 1,
  DingtalkText = 2,
  DingtalkLink = 3,
}

/** A problem that a feature reports explicitly. */
export interface RegisteredException {
  /** A string, or several by name. The one called "stack" is the stack trace. */
  message: string | Record<string, string>;
  /**
   * Without a value, the problem is uploaded as with `LogServer`. An explicit 0 stays `LogLocal`,
   * because the default replaces only undefined.
   */
  errReport?: ErrorReportType;
  err_type?: string;
}

/**
 * Also applies when `timeReport` is 0, so that setting can't switch the limit off.
 */
const DEFAULT_REPORT_MINUTES = 5;

/**
 * Keeps the last script errors for testers, and reports errors and problems with payments to the developers.
 */
export class ExceptionHandlerClass extends ErrorModuleCreate("ExceptionHandler") {
  /**
   * Must be at least 1: `slice(-0)` would keep the whole list.
   */
  $saveErrorCount = 5;
  exceptions: string[] = [];
  /**
   * Counts every error, including those dropped from `exceptions` or not reported. After 7 errors
   * with a limit of 5, this is 7 and the list holds 5.
   */
  errorCount = 0;
  /** Monotonic time of the last report that `canReport` allowed, in milliseconds. */
  private lastReportTime = Number.NEGATIVE_INFINITY;
  private readonly performanceRecord: Record<string, number> = {};

  override onModuleInitStart() {
    super.onModuleInitStart();
    Notifier.listen(FrameEvent.ON_GAME_EXCEPTION, this.onException, this);
    Notifier.listen(FrameEvent.ON_REG_EXCEPTION, this.onRegException, this);
    Notifier.listen(FrameEvent.ON_GAME_SPECIAL_EXCEPTION, this.onSpecialException, this);
    Notifier.listen(FrameEvent.ON_PAY_EXCEPTION, this.onPayException, this);
    Notifier.listen(FrameEvent.ON_ORDER_EXCEPTION, this.onOrderException, this);
    Notifier.listen(FrameEvent.ON_PERFORMANCE_EXCEPTION, this.onPerformanceException, this);
  }

  override onModuleInitEnd() {
    super.onModuleInitEnd();
    const title = "触发一个异常";
    const fail = () => {
      throw new Error(title);
    };
    // The error is thrown from a timer, so it doesn't surface inside the debug menu's own call.
    Debug.regDebugList([{ title, callfunc: () => Timer.setTimer(this, fail, 0.1, 0) }], "Error");
  }

  onException(error?: ExceptionInfo) {
    if (!error) return this.logE("onException params invalid:", error);
    const { message = "", stack = "" } = error;
    // Stored before the checks in `report`, so testers also see errors that are ignored or come
    // too soon after another.
    this.exceptions = [...this.exceptions, `${message}\n${stack}`].slice(-this.$saveErrorCount);
    this.errorCount++;
    ConsoleTool.printError(message);
    ErrorModules.checkErrorNotice();
    this.report(message, stack);
  }

  private report(message: string, stack: string) {
    if (!this.canReport() || isIgnored(message, stack)) return;
    // Set only after both checks, so an ignored error doesn't use up the interval. Set before the
    // header is built and sent, so an error raised by those steps is already refused by
    // `canReport`.
    this.lastReportTime = clock.steady();
    const header = this.getHeader();
    if (SystemInfo.errReport.link) sendLink(chooseChat(), { message, stack }, header);
    else sendText(chooseChat(), `【前端异常】\n${describeApp()}\n${message}${stack}`);
    GALog.uploadLogTimely(message, "js_exception", { headerInfo: header });
  }

  onRegException({
    message,
    errReport = ErrorReportType.LogServer,
    err_type: type = "js_exception",
  }: RegisteredException) {
    const named = typeof message === "string" ? {} : message;
    const { stack = "" } = named;
    // The message is passed as empty, so only the stack patterns can exclude a registered problem.
    if (!this.canReport() || isIgnored("", stack)) return;
    // Even a problem that is only logged locally starts the interval and delays the next script
    // error report.
    this.lastReportTime = clock.steady();
    const parts = Object.entries(named).filter(([name]) => name !== "stack");
    // For example, `{ shop: "7", stack: "at f" }` becomes "\nshop:7"; the stack is handled
    // separately.
    const lines = parts.map(([name, value]) => `\n${name}:${value}`).join("");
    const text = describeApp() + (typeof message === "string" ? message : lines);
    // Only the link and the local log carry the stack; the chat text and the upload leave it out.
    if (errReport === ErrorReportType.DingtalkLink) sendText(chooseChat(), text);
    else if (errReport === ErrorReportType.DingtalkText)
      sendLink(chooseChat(), { message: text, stack }, getIdentity().join(" | "));
    else if (errReport === ErrorReportType.LogServer) GALog.uploadLogTimely(text, type);
    else this.logE(type, text, `stack:${stack}`);
  }

  onSpecialException(text: string) {
    if (SystemInfo.errReport.isReport) sendText(chooseChat(true), `【前端异常】\n${describeApp()}\n${text}`);
  }

  onPayException({ errInfo, orderInfo }: { errInfo: unknown; orderInfo: unknown }) {
    if (!SystemInfo.payErrReport) return;
    // As the replacer of `JSON.stringify`, `maskSecret` can also change nested values before the
    // text leaves the device.
    const log = JSON.stringify(errInfo, maskSecret);
    const order = JSON.stringify(orderInfo, maskSecret);
    this.reportPayment(
      `【支付异常】\n${describeApp()}\n【平台日志】${log}\n【订单信息】${order}`,
      "err_pay_result",
    );
  }

  onOrderException(order?: { errInfo?: string; orderInfo?: unknown }) {
    if (!SystemInfo.orderErrReport || !order) return;
    const { errInfo = "", orderInfo = "" } = order;
    const text = `【订单上报异常】\n${describeApp()}\n【错误日志】${errInfo}\n【订单信息】${orderInfo}`;
    this.reportPayment(text, "err_order_report");
  }

  onPerformanceException(name: string) {
    this.performanceRecord[name] = (this.performanceRecord[name] ?? 0) + 1;
  }

  /**
   * Skips `canReport`, so each payment problem is sent even right after another report. The chat
   * is fixed, so testers' payments go there too.
   */
  private reportPayment(text: string, type: string) {
    sendText("payment", text);
    GALog.uploadLogTimely(text, type);
  }

  /**
   * Whether an error may be reported now. There is a minimum time between two reports, because a broken
   * screen can throw in every frame.
   */
  private canReport() {
    const { isReport, timeReport } = SystemInfo.errReport;
    const minIntervalMs = (timeReport || DEFAULT_REPORT_MINUTES) * TIME_ONE_MIN_MSEC;
    // The first report passes, since the time since negative infinity is infinite. This only
    // checks; the caller must set `lastReportTime` itself.
    return isReport && clock.steady() - this.lastReportTime >= minIntervalMs;
  }

  /** Describes the player, the device and the open screens. */
  private getHeader() {
    const { model, system } = getDeviceInfo();
    // Modules are looked up without being required, so the header can be built while some don't
    // exist. Missing values are then left out.
    const bootTime = core.getModule("Frame", false)?.bootTime;
    const runningTime = bootTime && ComUtils.getFormatTime((clock.now() - bootTime) / TIME_ONE_SEC);
    const context = [Engine.getScene().name, system, model, runningTime].filter(Boolean);
    const views = core.getModule("UIModule", false)?.getModule("ViewFactory", false)?.getAllViewsInfo() ?? [];
    return [...getIdentity(), ...context, JSON.stringify(this.performanceRecord), ...views].join(" | ");
  }
}

const getDeviceInfo = () => core.Device.getSystemInfoSync() as { model?: string; system?: string };

/**
 * Missing parts become empty strings instead of being dropped, so these five keep their positions
 * at the start of the header.
 */
const getIdentity = () =>
  [SystemInfo.loginUrl, UserInfo.userId, UserInfo.playerId, SystemInfo.version, SystemInfo.clientId].map(
    (part) => part ?? "",
  );

function describeApp() {
  const now = new Date(clock.now());
  const { model = "unknow", system = "unknow" } = getDeviceInfo();
  const scene = Engine.getScene().name;
  return [
    `time:${now.toDateString()} ${now.toTimeString()}`,
    `userId:${UserInfo.userId}, 登录服:${SystemInfo.loginUrl};`,
    `gameVer:${SystemInfo.getVersionInfo()}, sys:${system}, 设备:${model}`,
    scene ? `scene:${scene}` : "unknow",
  ].join("\n");
}

/**
 * Whether the settings exclude an error from reports. Empty entries are skipped, because they would match
 * everything.
 */
function isIgnored(message: string, stack: string) {
  try {
    if (SystemInfo.ignoreErrorMsgTxts.some((text) => text && message.includes(text))) return true;
    return SystemInfo.ignoreErrorTxts.some((pattern) => {
      // "shop/onClick" matches a stack that contains both "shop" and "onClick", in any order. The
      // length check matters for "/", which leaves no parts: `every` is true for an empty list.
      const parts = pattern.split("/").filter(Boolean);
      return parts.length > 0 && parts.every((part) => stack.includes(part));
    });
  } catch {
    // The lists come from the operators. If one is invalid, nothing is ignored.
    return false;
  }
}

/**
 * Stands before `initInstance`, so both names are registered before `onModuleInitStart` can listen
 * to them.
 */
@regEvent("ExceptionHandler")
class ExceptionEvents {
  ON_GAME_SPECIAL_EXCEPTION: EventName<[text: string]>;
  ON_PERFORMANCE_EXCEPTION: EventName<[name: string]>;
}

export const ExceptionHandler = ExceptionHandlerClass.initInstance(ExceptionHandlerClass);

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends ExceptionEvents {}
}

/**
 * Gives `getModule("ExceptionHandler")` in the error module its type. That module finds this one
 * by name and doesn't import it, which avoids a circular import.
 */
declare module "./error_module" {
  interface ErrorMembers {
    ExceptionHandler: ExceptionHandlerClass;
  }
}
