import { readFileSync } from "node:fs";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { hostEvents } from "#engine/host";
import { net } from "#engine/net";
import { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import { TIME_ONE_HOUR_MSEC, TIME_ONE_MIN_MSEC } from "#scripts/client_core/time/time_const";
import "#scripts/client_core/main";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { ErrorReportType, ExceptionHandler } from "#scripts/client_core/reports/exception_handler";
import { Log } from "#scripts/client_core/reports/log";
import { advanceTime, clock } from "./scripted_connections";

const { SystemInfo, UserInfo } = core;
const send = vi.spyOn(net, "send");
vi.spyOn(Log, "e").mockReturnValue();
ExceptionHandler.onModuleInitStart();

const stack = "\n    at Hall.open (main.js:3:17)\n    at Hall.tap (main.js:9:1)";
const triggerException = (message = "TypeError: x", where = stack) =>
  Notifier.trigger(FrameEvent.ON_GAME_EXCEPTION, { message, stack: where });

/**
 * Returns the target and content of all reports that were sent. The target is the token of a developers'
 * chat, or "log" for the log server.
 */
const getReports = () =>
  send.mock.calls.map(([address, request]) => {
    const token = new URL(address).searchParams.get("access_token") ?? "log";
    return [token, JSON.parse(String(request?.body))];
  });
const getTargets = () => getReports().map(([token]) => token);

beforeEach(() => {
  clock.advance(TIME_ONE_HOUR_MSEC);
  send.mockClear().mockResolvedValue({ status: 200, statusText: "", text: "{}" });
  Object.assign(SystemInfo, {
    errReportUrl: "http://chat/robot/send",
    errorLogServer: "http://err/",
    debugErrReportToken: "debug",
    onlineErrReportToken: "online",
    specialErrReportToken: "special",
    onlinePayErrReportToken: "payment",
    errReport: { isReport: true, link: "", timeReport: 2 },
    loginUrl: "http://online.game/",
    version: "v1",
  });
  Object.assign(UserInfo, { userId: 7, roleId: 8 });
});

afterEach(() => {
  Object.assign(SystemInfo, { ignoreErrorMsgTxts: [], ignoreErrorTxts: [], debugErrReportUID: [] });
  Object.assign(SystemInfo, { nativeJsErrorOpen: 0, inputJsErrorOpen: 0, throwJsErrorOpen: 0 });
});

describe("a script error", () => {
  it("names its file and line in the source, although tests run from built files", () => {
    const { stack = "" } = new Error("any");
    const [, file, line] = stack.match(/(\/.*exceptions\.test\.ts):(\d+):/) ?? [];
    expect(readFileSync(file, "utf8").split("\n")[Number(line) - 1]).toContain("new Error(");
  });

  it("is kept for testers, and reported only once in a while", () => {
    const before = ExceptionHandler.errorCount;
    for (let error = 0; error < 6; error++) {
      triggerException(`error ${error}`);
      clock.advance(TIME_ONE_MIN_MSEC / 4);
    }
    expect(getTargets()).toEqual(["online", "log"]);
    const [[, chat], [, log]] = getReports();
    const { content } = chat.text;
    expect(content).toMatch(
      /^【前端异常】\ntime:\w{3} .*\nuserId:7, 登录服:http:\/\/online.game\/;\ngameVer:v1/,
    );
    expect(content.endsWith(`\nerror 0${stack}`)).toBe(true);
    expect(log).toMatchObject({ err_type: "js_exception", log_msg: "error 0" });
    expect(log.extra_info.headerInfo).toMatch(/^http:\/\/online.game\/ \| 7 \| {2}\| v1 \| /);
    expect(ExceptionHandler.errorCount - before).toBe(6);
    expect(core.ErrorModule.getErrors().length).toBe(5);
    expect(ExceptionHandler.exceptions[0]).toBe(`error 1\n${stack}`);
    clock.advance(TIME_ONE_MIN_MSEC);
    // Reports continue even if the device's clock is set back.
    clock.shiftWallClock(-TIME_ONE_HOUR_MSEC);
    triggerException();
    expect(getTargets()).toHaveLength(4);
  });

  it("that is on the ignore list doesn't suppress others", () => {
    SystemInfo.ignoreErrorMsgTxts = ["", "Rejected"];
    SystemInfo.ignoreErrorTxts = ["", "/", "main.js/:9:1"];
    triggerException("unhandledRejected");
    triggerException("other");
    expect(send).not.toHaveBeenCalled();
    triggerException("other", "elsewhere");
    expect(getTargets()).toEqual(["online", "log"]);
    // An invalid list ignores nothing.
    Object.assign(SystemInfo, { ignoreErrorMsgTxts: 5 });
    clock.advance(2 * TIME_ONE_MIN_MSEC);
    triggerException();
    expect(getTargets()).toHaveLength(4);
  });

  it.each([
    ["a listed tester", () => Object.assign(SystemInfo, { debugErrReportUID: [8] }), "debug"],
    ["a test server", () => Object.assign(SystemInfo, { loginUrl: "http://test/" }), "debug"],
    ["a player", () => {}, "online"],
  ])("of %s goes to the right chat", (_case, prepare, chat) => {
    prepare();
    triggerException();
    expect(getTargets()).toEqual([chat, "log"]);
  });

  it("goes to no chat without a token", () => {
    SystemInfo.onlineErrReportToken = "";
    triggerException();
    expect(getTargets()).toEqual(["log"]);
  });

  it.each([
    [
      `tag:and\n message:boom\n stack:Error: no bag${stack}`,
      "Error: no bag at Hall.open",
      "Hall.open,Hall.tap",
    ],
    ["boom open@main.js:3", "3", "open"],
    ["boom", "boom", ""],
  ])("can be reported as a link to its stack: %j", (message, summary, functions) => {
    SystemInfo.errReport = { isReport: true, link: "http://page/", timeReport: 0 };
    triggerException(message, "");
    const [, { msgtype, link }] = getReports()[0];
    expect(msgtype).toBe("link");
    expect(link.title.startsWith(`v1,${summary}`)).toBe(true);
    expect(link.text).toBe(`${functions}(｡ ́︿ ̀｡) 前端异常`);
    const query = new URL(link.messageUrl).searchParams;
    expect(query.get("p")).toBe("and");
    expect(query.get("stack")?.endsWith(`\n${message}`)).toBe(true);
  });
});

describe("a problem that a feature reports", () => {
  const report = (message: string | Record<string, string>, errReport?: ErrorReportType) =>
    Notifier.trigger(FrameEvent.ON_REG_EXCEPTION, {
      message,
      errReport,
      err_type: "hot_update_err",
    } as never);

  it.each([
    [undefined, "log"],
    [ErrorReportType.DingtalkLink, "online"],
    [ErrorReportType.LogLocal, undefined],
  ])("of type %s goes to: %s", (form, target) => {
    report({ file: "main.js", stack }, form);
    expect(getTargets()).toEqual(target ? [target] : []);
  });

  it("includes its parts, and suppresses the reports that follow", () => {
    report({ file: "main.js", stack });
    report("more");
    triggerException();
    expect(getReports()).toHaveLength(1);
    const [, log] = getReports()[0];
    expect(log.err_type).toBe("hot_update_err");
    expect(log.log_msg).toMatch(/\nfile:main.js$/);
  });
});

it("reports failed orders and payments if that is enabled, without credentials", () => {
  const order = { errInfo: "toplimit", orderInfo: "{}" };
  const payment = { errInfo: { token: "s3cret" }, orderInfo: 5 };
  Notifier.trigger(FrameEvent.ON_ORDER_EXCEPTION, order);
  Notifier.trigger(FrameEvent.ON_PAY_EXCEPTION, payment);
  expect(send).not.toHaveBeenCalled();
  Object.assign(SystemInfo, { payErrReport: true, orderErrReport: true });
  Notifier.trigger(FrameEvent.ON_ORDER_EXCEPTION, order);
  Notifier.trigger(FrameEvent.ON_PAY_EXCEPTION, payment);
  Object.assign(SystemInfo, { payErrReport: false, orderErrReport: false });
  expect(getTargets()).toEqual(["payment", "log", "payment", "log"]);
  expect(getReports()[0][1].text.content).toMatch(/【错误日志】toplimit\n【订单信息】{}$/);
  expect(getReports()[2][1].text.content).toMatch(/【平台日志】{"token":"\*\*\*"}\n【订单信息】5$/);
});

describe("errors from the app and the engine", () => {
  const listener = vi.fn();
  const owner = {};
  const getMessages = () => listener.mock.calls.map(([{ message }]) => message);

  beforeEach(() => {
    listener.mockClear();
    Notifier.listen(FrameEvent.ON_GAME_EXCEPTION, listener, owner);
  });
  afterEach(() => Notifier.ignoreScope(owner));

  it("are only reported if that is enabled", () => {
    const node = new Node("hall").addChild(new Node("ok:btn"));
    const triggerAll = () => {
      NativeJsErrorCallback("", "boom", "s");
      InputJsErrorCallback("boom", { target: node, currentTarget: undefined });
      ThrowJsErrorCallback(new Error("boom"));
    };
    triggerAll();
    expect(listener).not.toHaveBeenCalled();
    Object.assign(SystemInfo, { nativeJsErrorOpen: 1, inputJsErrorOpen: 1, throwJsErrorOpen: 1 });
    triggerAll();
    expect(getMessages()).toEqual([
      "tag:Android\n message:boom\n stack:s\n",
      "tag:input\n message:boom\n stack:\n target:hall.ok:btn\n currentTarget:undefined\n",
      "tag:throw\n message:Error: boom\n",
    ]);
  });

  it("include failed timers and uncaught errors", () => {
    SystemInfo.nativeJsErrorOpen = 1;
    scheduler.once({}, () => {
      throw new Error("timer");
    });
    advanceTime(0.1);
    hostEvents.emit("error", new Error("page"));
    expect(getMessages().map((message) => message.split("\n")[1])).toEqual([
      " message:timer",
      " message:page",
    ]);
  });
});
