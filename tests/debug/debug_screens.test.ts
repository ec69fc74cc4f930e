import { beforeEach, describe, expect, it, vi } from "vitest";
import type { Node } from "#engine/node";
import { touches } from "#engine/touch";
import type { EditBox } from "#engine/widgets/edit_box";
import type { Label } from "#engine/widgets/label";
import type { Toggle } from "#engine/widgets/toggle";
import { ConsoleTool } from "#scripts/client_core/debug/console_tool";
import { type DebugEntry, DebugList, regDebugList } from "#scripts/client_core/debug/debug_list";
import { FrameEvent, type ViewRequest } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log, LogLevel } from "#scripts/client_core/reports/log";
import type { BaseWindow } from "#scripts/client_core/screens/base_window";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { DebugCompAnalyse } from "#scripts/debug/debug_comp_analyse";
import { DebugTxtFinder } from "#scripts/debug/debug_txt_finder";
import { findNodeAt, getTextAt } from "../support/screen_contents";
import "#scripts/debug/main";
import { toServerUrl } from "#scripts/debug/test_server";
import { type OpenGame, openGame } from "../support/open_game";

// Silences the log, because debug mode logs everything.
Log.logFuncs = Log.logFuncs.map(() => () => {});

/** The menu's page for hiding screens, saved before a test empties the menu. */
const hideScreensPage = DebugList.find(({ title }) => title === "界面显隐");

let game: OpenGame;
const requests: ViewRequest[] = [];
Notifier.listen(FrameEvent.VIEW_EVENT, (request: ViewRequest) => requests.push(request));
const getTips = () =>
  requests.filter(({ name }) => name === "msg_box_tip").map(({ param }) => (param as { text: string }).text);

beforeEach(async () => {
  vi.restoreAllMocks();
  game = await openGame();
  ConsoleTool.updateDebug(false);
  ViewFactory.closeAllWindow();
  requests.length = 0;
});
const getField = (window: BaseWindow, path: string) =>
  findNodeAt(window, path).getComponent("EditBox") as unknown as EditBox;

describe("the debug menu", () => {
  const getMenuRows = (window: BaseWindow) =>
    findNodeAt(window, "window.menu:scroll.view.content").children.filter(
      ({ name, active }) => name === "item" && active,
    );
  const getTitles = (window: BaseWindow) => getMenuRows(window).map((line) => getTextAt(line, "title:lab"));
  const getDisplayedText = (window: BaseWindow) =>
    getTextAt(window.node, "window.display:scroll.view.text:lab");

  it("opens groups, runs actions, and shows their results", async () => {
    const state = { on: 0 };
    const run = vi.fn(() => "done");
    DebugList.length = 0;
    regDebugList([
      {
        title: [[state, "on"], "switch off", "switch on"],
        callfunc: () => void Object.assign(state, { on: 1 }),
      },
      { title: () => "both", callfunc: run, list: [] },
    ]);
    regDebugList([{ title: "inside" }], "Group");
    const window = await game.openWindow<BaseWindow>("debug_window");
    expect(getDisplayedText(window)).toContain(`version: ${SystemInfo.version}`);
    expect(getTitles(window)).toEqual(["0、switch on", "1、【both】", "2、【Group】"]);
    game.tap(getMenuRows(window)[0]);
    game.tap(getMenuRows(window)[1]);
    await game.play(0.1);
    expect(getTitles(window)[0]).toBe("0、switch off");
    expect(run).toHaveBeenCalledTimes(1);
    expect(getDisplayedText(window)).toBe("done");
    game.tap(getMenuRows(window)[2]);
    expect(getTitles(window)).toEqual(["0、【返回】/主菜单/Group", "1、inside"]);
    game.tap(getMenuRows(window)[0]);
    expect(getTitles(window)).toHaveLength(3);
    Notifier.trigger(FrameEvent.UPDATE_DEBUG_WINDOW_RIGHT, "news");
    expect(getDisplayedText(window)).toBe("news");
  });

  it("has a switch for each log tag, and masks secrets in the settings", () => {
    DebugList.length = 0;
    Log.tagLevels.clear();
    Log.setTagLevel("Battle", LogLevel.Debug);
    ConsoleTool.$actDWP = "open sesame";
    core.Debug.onModuleInitEnd();
    const getEntries = (group: string) => DebugList.find(({ title }) => title === group)?.list ?? [];
    const getBattleEntry = () => getEntries("Log").at(-1) as DebugEntry;
    const getBattleTitle = () => (getBattleEntry().title as () => string)();
    const states = [1, 2, 3].map(() => {
      getBattleEntry().callfunc?.();
      return [getBattleTitle(), Log.tagLevels.get("Battle"), Log.tagForceLevelMap.get("Battle")];
    });
    expect(states).toEqual([
      ["开Battle", LogLevel.Error, undefined],
      ["关Battle", LogLevel.Debug, LogLevel.Error],
      ["关Battle", LogLevel.Debug, undefined],
    ]);
    expect(core.Debug.updateLogMenu()).toBe(0);
    Log.setTagLevel("Hall", LogLevel.Debug);
    expect(core.Debug.updateLogMenu()).toBe(1);
    expect(DebugList[0].title).toBe("Log");
    const settings = getEntries("Modules配置")
      .find((entry) => entry.title === "ConsoleTool")
      ?.callfunc?.();
    expect(settings).toContain("$warnDrawCall : 150");
    expect(settings).toContain("$actDWP : ***");
  });
});

it("a text is found with the screen that shows it, except on screens for testers", async () => {
  DEBUG_MODEL = true;
  const box = await game.openWindow<BaseWindow>("msg_box_window", { content: "needle" });
  await game.openWindow("debug_input_window", { title: "needle" });
  expect(DebugTxtFinder.search("needle")).toEqual([
    "【prefab/hall/common/msg_box_window】msg_box_window.window.content.text:lab",
  ]);
  box.close();
  await game.play(0.5);
  expect(DebugTxtFinder.search("needle")).toEqual([]);
  expect(DebugTxtFinder.search(5)).toEqual([]);
  DebugList.find(({ title }) => title === "查找路径-文本")?.callfunc?.();
});

it("the scene's components are counted, the most frequent first", async () => {
  const box = await game.openWindow<BaseWindow>("msg_box_window");
  const reportLines = DebugCompAnalyse.analyse(box.node).split("\n");
  const counts = reportLines.map((line) => line.match(/^(\S+) : (\d+)\/(\d+)$/)?.slice(1) ?? []);
  expect(counts).toContainEqual(["msg_box_window", "1", "1"]);
  const all = counts.map(([, , count]) => Number(count));
  expect(all).toEqual([...all].sort((a, b) => b - a));
  // The box has a red button that is hidden.
  const [, shown, buttons] = counts.find(([name]) => name === "Button") ?? [];
  expect(Number(shown)).toBeLessThan(Number(buttons));
});

it("an open screen can be hidden and shown again", async () => {
  const box = await game.openWindow<BaseWindow>("msg_box_window");
  const getEntryTitles = () => hideScreensPage?.list?.map(({ title }) => (title as () => string)());
  const [entry] = hideScreensPage?.list ?? [];
  const seen = [0, 1].map(() => {
    entry.callfunc?.();
    return [getEntryTitles(), box.node.opacity];
  });
  expect(seen).toEqual([
    [["显示msg_box_window"], 0],
    [["隐藏msg_box_window"], 255],
  ]);
  box.close();
  await game.play(0.5);
  expect(entry.callfunc?.()).toBe("界面已关闭");
  expect(getEntryTitles()).toEqual([]);
});

describe("the text input window", () => {
  it("returns the typed text, and asks again if there is none", async () => {
    const closeCallback = vi.fn();
    const window = await game.openWindow<BaseWindow>("debug_input_window", {
      confirmTitle: "Go",
      closeCallback,
    });
    expect(getTextAt(window.node, "window.confirm:but.face.label:lab")).toBe("Go");
    game.tap(findNodeAt(window, "window.confirm:but"));
    expect(getTips()).toEqual(["请重新输入...."]);
    expect(closeCallback.mock.calls).toEqual([]);
    await game.play(1);
    getField(window, "window.input:edi").text = "typed";
    game.tap(findNodeAt(window, "window.confirm:but"));
    expect(closeCallback.mock.calls).toEqual([["typed"]]);
  });
});

it("the last errors are listed", async () => {
  const getShownErrors = async () => {
    const window = await game.openWindow<BaseWindow>("debug_error_window");
    const lines = findNodeAt(window, "window.list:scroll.view.content").children.filter(
      ({ active }) => active,
    );
    const texts = lines.map((line) => line.getComponent<Label>("Label")?.text);
    window.close();
    await game.play(0.5);
    return [findNodeAt(window, "window.none")?.active, texts];
  };
  const count = vi.spyOn(core.ErrorModule, "getErrorCount").mockReturnValue(0);
  expect((await getShownErrors())[1]).toEqual([]);
  count.mockReturnValue(2);
  vi.spyOn(core.ErrorModule, "getErrors").mockReturnValue(["first", "second"]);
  expect((await getShownErrors())[1]).toEqual(["first", "second"]);
  vi.restoreAllMocks();
});

it.each([
  ["1700000000", "2", "2023-11-15 00:13:20"],
  ["1700000000000", "2", "2023-11-15 00:13:20"],
  ["soon", "2", ""],
  ["1700000000", "", ""],
])("the time %s in the zone %s is shown as %s, and converted back", async (stamp, zone, date) => {
  const window = await game.openWindow<BaseWindow>("debug_time_window");
  getField(window, "window.stamp:edi").text = stamp;
  getField(window, "window.stampZone:edi").text = zone;
  game.tap(findNodeAt(window, "window.toDate:but"));
  expect(getTextAt(window.node, "window.stampDate:lab")).toBe(date);
  if (!date) return;
  getField(window, "window.date:edi").text = date;
  getField(window, "window.dateZone:edi").text = zone;
  game.tap(findNodeAt(window, "window.toStamp:but"));
  expect(getTextAt(window.node, "window.dateStamp:lab")).toBe("1700000000");
});

describe("the testers' login", () => {
  beforeEach(() => {
    Object.assign(SystemInfo, {
      loginTest: "http://test/",
      loginFZ: "http://fz/",
      loginOnline: "http://online/",
    });
    Object.assign(SystemInfo, { debugServerAddress: "10.1.2.3", debugLiveAccountUrl: "http://live/" });
    Object.assign(SystemInfo, { isSuperLogin: false, isAccountLogin: false, loginUrl: "http://fz/" });
  });

  it.each([
    ["", "http://test/"],
    ["9", "http://10.1.2.9:6001/"],
    ["8.9", "http://10.1.8.9:6001/"],
    ["host:80", "http://host:80/"],
    ["https://there/", "https://there/"],
  ])("accepts %o as the server %s", (text, url) => {
    expect(toServerUrl(text)).toBe(url);
  });

  const open = async () => {
    const closeCallback = vi.fn();
    const window = await game.openWindow<BaseWindow>("debug_server_window", { closeCallback });
    return { window, closeCallback, tap: (path: string) => game.tap(findNodeAt(window, `window.${path}`)) };
  };

  it("offers servers, configurations and test accounts", async () => {
    const { window, closeCallback, tap } = await open();
    const isChecked = (index: number) =>
      (findNodeAt(window, `window.servers.Toggle${index}`).getComponent("Toggle") as unknown as Toggle)
        .isChecked;
    expect(isChecked(1)).toBe(false);
    expect(isChecked(2)).toBe(true);
    tap("servers.Toggle4");
    expect(SystemInfo.loginUrl).toBe("http://online/");
    tap("routes.Toggle3");
    expect(SystemInfo.forceRouteKey).toBe("v.test");
    getField(window, "window.usual.id:edi").text = "wx:tester";
    tap("login:but");
    expect(SystemInfo.loginTestPlatform).toBe("wx");
    expect(core.Frame.SNSLoginCode).toBe("tester");
    expect(SystemInfo.loginUrl).toBe("http://online/");
    expect(closeCallback).toHaveBeenCalledTimes(1);
  });

  it("accepts the testers' pass, but never stores its password", async () => {
    const { window, tap } = await open();
    const setItem = vi.spyOn(core.Storage, "setItem");
    tap("modes.Toggle2");
    expect(SystemInfo.isSuperLogin).toBe(true);
    expect(findNodeAt(window, "window.usual").active).toBe(false);
    getField(window, "window.pass.user:edi").text = "77";
    getField(window, "window.pass.password:edi").text = "s3cret";
    tap("login:but");
    expect(SystemInfo.superLogin).toEqual({ userId: "77", password: "s3cret" });
    expect(setItem.mock.calls.flat()).not.toContain("s3cret");
    setItem.mockRestore();
  });
});

describe("the on-screen console", () => {
  const getConsoleBox = () => game.roots.window.parent?.getChildByName("ConsoleBtn") as Node;
  const findConsoleLabel = () =>
    getConsoleBox().find("debug_console_btn.label")?.getComponent<Label>("Label");

  it("shows the latest lines in the color of the most severe one, also in the next scene", async () => {
    DEBUG_MODEL = true;
    ConsoleTool.updateDebug(true);
    await game.waitUntil(() => findConsoleLabel());
    ConsoleTool.print("plain", 1);
    ConsoleTool.printWarn("careful", "");
    await game.play(0.3);
    expect(findConsoleLabel()?.text).toContain("\nplain:1\n【W】careful");
    expect(findConsoleLabel()?.color).toBe("#ffff00");
    ConsoleTool.updateShowDebug(false);
    expect(getConsoleBox().active).toBe(false);
    game = await openGame();
    await game.play(0.3);
    await game.waitUntil(() => findConsoleLabel());
    ConsoleTool.updateDebug(false);
    expect(getConsoleBox().active).toBe(false);
  });

  it("opens the menu when tapped, and returns to the screen when dragged out of it", async () => {
    // The real text contains the frame rate, so its width changes all the time.
    vi.spyOn(ConsoleTool, "getContentInfo").mockReturnValue("status");
    ConsoleTool.states = [];
    ConsoleTool.updateDebug(true);
    await game.waitUntil(() => findConsoleLabel());
    await game.play(0.3);
    const { x, y, width, height } = (getConsoleBox().children[0] as Node).worldBox;
    const middleX = x + width / 2;
    const middleY = y + height / 2;
    touches.start(1, middleX, middleY);
    touches.end(1, middleX, middleY);
    expect(requests.at(-1)).toMatchObject({ action: "show", name: "debug_window" });
    requests.length = 0;
    touches.start(1, middleX, middleY);
    touches.move(1, middleX + 900, middleY - 300);
    touches.end(1, middleX + 900, middleY - 300);
    await game.play(0.5);
    expect(requests).toEqual([]);
    const moved = (getConsoleBox().children[0] as Node).worldBox;
    expect(moved.x + moved.width).toBeCloseTo(360);
    expect(JSON.parse(String(core.Storage.getItem("ConsoleNodePosKey")))).toEqual(getConsoleBox().position);
  });
});
