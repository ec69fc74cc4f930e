import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { installFakeClock } from "#engine/clock";
import { game } from "#engine/game";
import { ConsoleToolClass } from "#scripts/client_core/debug/console_tool";
import { DebugList, delDebugList, regDebugList } from "#scripts/client_core/debug/debug_list";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log, LogLevel } from "#scripts/client_core/reports/log";
import "#scripts/client_core/main";

const getTitles = (list = DebugList) => list.map((entry) => entry.title);
const createEntry = (title: string) => ({ title });

afterEach(() => {
  DEBUG_MODEL = false;
  vi.restoreAllMocks();
});

describe("the debug menu", () => {
  beforeEach(() => {
    DebugList.length = 0;
  });

  it("accepts entries at its end, at its front and in groups", () => {
    expect(regDebugList([createEntry("a"), createEntry("b")])).toBe(2);
    expect(regDebugList([createEntry("c")], undefined, true)).toBe(3);
    expect(regDebugList([createEntry("x")], "Log", true)).toBe(1);
    expect(regDebugList([createEntry("y")], "Log", true)).toBe(2);
    expect(getTitles()).toEqual(["Log", "c", "a", "b"]);
    expect(regDebugList([createEntry("z")], "Log", true, true)).toBe(1);
    expect(getTitles(DebugList[0].list)).toEqual(["z"]);
  });

  it("creates groups within groups, and removes them again", () => {
    regDebugList([createEntry("x")], "Fight");
    regDebugList([createEntry("low"), createEntry("high")], "Fight.Level");
    regDebugList([createEntry("deep")], "Level.More");
    const level = DebugList[0].list?.[1];
    expect(getTitles(level?.list)).toEqual(["low", "high", "More"]);
    delDebugList("Level.More");
    delDebugList("Level.Nothing");
    delDebugList("Nothing");
    expect(getTitles(level?.list)).toEqual(["low", "high"]);
    delDebugList("Fight");
    expect(DebugList).toEqual([]);
  });
});

describe("the console", () => {
  let time: ReturnType<typeof installFakeClock>;
  let tool: ConsoleToolClass;

  beforeEach(() => {
    time = installFakeClock(new Date(2026, 0, 2, 9, 5, 3, 7).getTime());
    tool = new ConsoleToolClass();
    DEBUG_MODEL = true;
    vi.spyOn(Log, "i").mockReturnValue();
  });

  afterEach(() => {
    Notifier.ignoreScope(tool);
    time.restore();
  });

  const getShownStates = () => tool.states.map(({ key, value }) => `${key}|${value}`);

  it("keeps a line for each key, for a limited time", () => {
    const error = vi.spyOn(Log, "e").mockReturnValue();
    tool.printError("DrawCall过高", 230);
    tool.printError("DrawCall过高", 240, false);
    tool.print("hello");
    tool.printInfo("info", 1);
    expect(getShownStates()).toEqual(["【E】DrawCall过高|240", "[9:5:3:7]|hello", "【I】info|1"]);
    expect(error.mock.calls).toEqual([["ConsoleTool", "DrawCall过高:230"]]);
    expect(tool.getLogTest()).toBe("\nDrawCall过高:230\nDrawCall过高:240\n[9:5:3:7]:hello\ninfo:1");
    time.advance(10_001);
    tool.dropOldStates();
    expect(getShownStates()).toEqual(["【E】DrawCall过高|240"]);
    tool.setState("【E】DrawCall过高");
    expect(getShownStates()).toEqual([]);
  });

  it("prints messages from the event bus by their level", () => {
    vi.spyOn(Log, "e").mockReturnValue();
    Notifier.trigger(FrameEvent.CONSOLE_TOOL_PRINT, ["key", 5, LogLevel.Warn]);
    Notifier.trigger(FrameEvent.CONSOLE_TOOL_PRINT, ["text", "", LogLevel.Error]);
    expect(getShownStates()).toEqual(["【W】key|5", "【E】[9:5:3:7]|text"]);
  });

  it("keeps the last 81 log lines, and none outside debug mode", () => {
    for (let line = 1; line <= 82; line++) tool.log(`line${line}`);
    DEBUG_MODEL = false;
    tool.log("release");
    tool.print("release");
    const lines = tool.getLogTest().split("\n").slice(1);
    expect(lines.length).toBe(81);
    expect(lines[0]).toBe("[9:5:3:7]:line2");
    expect(lines[80]).toBe("[9:5:3:7]:line82");
    expect(tool.states).toEqual([]);
  });

  it("enables debug mode only for listed users, or with the configured password", () => {
    DEBUG_MODEL = false;
    expect(tool.checkDebugPassWord("")).toBeUndefined();
    expect(DEBUG_MODEL).toBe(false);
    tool.$actDWP = "open sesame";
    expect(tool.checkDebugPassWord("open")).toBeUndefined();
    expect(DEBUG_MODEL).toBe(false);
    expect(tool.checkDebugPassWord("open sesame")).toBe(true);
    expect(DEBUG_MODEL).toBe(true);
    expect(tool.isShown).toBe(true);
    tool.updateDebug(false);
    expect(DEBUG_MODEL).toBe(false);
    expect(tool.isShown).toBe(false);
    tool.$debugUID = [7];
    tool.updateDebug();
    expect(DEBUG_MODEL).toBe(false);
    core.subModules.set("UserInfo", { userId: "7" } as object);
    tool.updateDebug();
    expect(DEBUG_MODEL).toBe(true);
    tool.$debugUID = [];
    tool.updateDebug();
    expect(DEBUG_MODEL).toBe(true);
    core.subModules.delete("UserInfo");
  });
});

it("frame statistics are shown over the page while that is enabled", () => {
  const time = installFakeClock();
  const page: { textContent: string }[] = [];
  const createElement = () => {
    const element = { style: {}, textContent: "", remove: () => page.splice(page.indexOf(element), 1) };
    return element;
  };
  const append = (element: (typeof page)[0]) => page.push(element);
  vi.stubGlobal("document", { createElement, body: { append } });
  const { ConsoleTool } = core;
  ConsoleTool.updateShowFPS(true);
  ConsoleTool.updateDebug(false);
  for (let frame = 0; frame <= 30; frame++) {
    time.advance(20);
    game.step(0.02);
  }
  expect(page.map(({ textContent }) => textContent)).toEqual([expect.stringMatching(/^5\d fps\n/)]);
  ConsoleTool.updateShowFPS(false);
  expect(page).toEqual([]);
  vi.unstubAllGlobals();
  time.restore();
});

it("an error opens the console for testers in the office if that is enabled", () => {
  vi.spyOn(Log, "e").mockReturnValue();
  const errors = core.ErrorModule;
  core.subModules.set("UserInfo", { userId: 500 } as object);
  core.subModules.set("SDK", { ipLocInfo: { ip: "10.0.0.1" } } as object);
  core.SystemInfo.loginUrl = "http://test/";
  core.Debug.$debugIPs = ["10.0.0.1"];
  const opensConsole = (settings: object) => {
    core.ConsoleTool.isShown = false;
    Object.assign(errors, { $cnOpen: 1, $cnIp: 1, $cnServer: 1, $cnMaxUserId: 10100 }, settings);
    errors.checkErrorNotice();
    return core.ConsoleTool.isShown;
  };
  expect(opensConsole({ $cnOpen: 0 })).toBe(false);
  expect(opensConsole({ $cnMaxUserId: 499 })).toBe(false);
  expect(opensConsole({})).toBe(true);
  expect(core.ConsoleTool.$debugWinUID).toEqual([500]);
  core.Debug.$debugIPs = [];
  expect(opensConsole({})).toBe(false);
  expect(opensConsole({ $cnIp: 0 })).toBe(true);
  core.SystemInfo.loginUrl = core.SystemInfo.loginOnline;
  expect(opensConsole({ $cnIp: 0 })).toBe(false);
  expect(opensConsole({ $cnIp: 0, $cnServer: 0 })).toBe(true);
  for (const name of ["UserInfo", "SDK"]) core.subModules.delete(name);
});
