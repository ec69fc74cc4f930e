import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { assets } from "#engine/assets/assets";
import { type ComponentName, component } from "#engine/component";
import { downloadQueue } from "#engine/download_queue";
import { game } from "#engine/game";
import type { Node } from "#engine/node";
import type { NodeData } from "#engine/prefab";
import { screenReveal } from "#engine/screen_reveal";
import { touches } from "#engine/touch";
import { AssetsDownload } from "#scripts/client_core/assets/assets_download";
import { FrameEvent, type ViewRequest } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { screenScripts } from "#scripts/client_core/modules/chunks";
import { Log } from "#scripts/client_core/reports/log";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import GameView from "#scripts/client_core/screens/game_view";
import { loadingTracker } from "#scripts/client_core/screens/loading_tracker";
import { preloadScreen } from "#scripts/client_core/screens/preload_screen";
import { UIPropsUpdater } from "#scripts/client_core/screens/ui_props_update";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { ViewCustom } from "#scripts/client_core/screens/view_custom";
import { ViewFactory, ViewFactoryClass } from "#scripts/client_core/screens/view_factory";
import type { ViewProxy } from "#scripts/client_core/screens/view_proxy";
import { addPrefabs, openEmptyScene, play } from "./test_scene";

const Pages = ViewFactoryClass.create("TestPages");
Pages.setRootPath("view");

class Shown extends BaseWindow {
  static resPath = "prefab/test/any";
  names: unknown[] = [];
  override onShow(name?: unknown) {
    this.names.push(name);
  }
}

@component("first_window")
class FirstWindow extends Shown {}

@component("other_window")
class OtherWindow extends Shown {
  override autoRelease = false;
}

@component("many_window")
class ManyWindow extends Shown {
  override duplicate = true;
}

@component("slow_window")
class SlowWindow extends Shown {}

@component("lost_window")
class LostWindow extends Shown {
  static override resPath = "prefab/test/nowhere";
}

@component("moved_window")
class MovedWindow extends LostWindow {}

@component("broken_window")
class BrokenWindow extends Shown {
  override init(param?: unknown) {
    if (param) throw new Error("broken");
  }
}

@component("first_page")
class FirstPage extends GameView {
  static resPath = "prefab/test/any";
}

@component("awaited_window")
class AwaitedWindow extends Shown {
  static override resPath = "prefab/test/awaited";
  static readonly dependentAssets = [{ path: "prefab/test/part", type: "prefab" }];
}

let roots: { window: Node; view: Node };
let slowPrefab: (data: NodeData) => void;
let tests = 0;

beforeEach(() => {
  roots = openEmptyScene();
  // Use a new path for each test, because a prefab that was loaded before would be available immediately.
  SlowWindow.resPath = `prefab/test/slow${++tests}`;
  addPrefabs({
    "prefab/test/any": { name: "any" },
    [SlowWindow.resPath]: new Promise((resolve) => {
      slowPrefab = resolve;
    }),
  });
});

afterEach(() => {
  vi.restoreAllMocks();
  ViewFactory.active = true;
});

const getScreens = () => ViewFactory.getAllViewsInfo();
const getWindows = () => ViewFactory.getAllViews() as unknown as Shown[];

describe("opening by name", () => {
  it("opens a screen as soon as its script has loaded, unless it was closed before", async () => {
    let finishLoading = () => {};
    screenScripts.load([() => new Promise<void>((resolve) => (finishLoading = resolve))]);
    const names = ["late_window", "unwanted_window"] as unknown as ComponentName[];
    for (const name of [...names, ...names]) ViewFactory.popWindow(name, "a");
    expect(getScreens()).toEqual(["unwanted_window.empty", "late_window.empty"]);
    ViewFactory.closeWindow(names[1]);
    for (const name of names) component(name)(class extends Shown {});
    finishLoading();
    await play(0.5);
    expect(getScreens()).toEqual(["late_window.true"]);
    expect(getWindows()[0].names).toEqual(["a"]);
  });

  it("opens a screen once, shows it on top again, and opens several only of those that allow it", async () => {
    ViewFactory.popWindow("first_window", "a");
    ViewFactory.popWindow(FirstWindow, "dropped");
    expect(getScreens()).toEqual(["first_window.empty"]);
    await play(0.5);
    ViewFactory.popWindow(ManyWindow);
    await play(0.5);
    ViewFactory.popWindow(ManyWindow);
    await play(0.5);
    ViewFactory.popWindow("first_window", "b");
    expect(getScreens()).toEqual(["first_window.true", "many_window.true", "many_window.true"]);
    expect(getWindows()[0].names).toEqual(["a", "b"]);
    ViewFactory.closeWindow("many_window");
    expect(getScreens()).toEqual(["first_window.true"]);
  });

  it("closes all screens except those that are named or still loading", async () => {
    for (const type of [FirstWindow, OtherWindow, ManyWindow]) ViewFactory.popWindow(type);
    await play(0.5);
    ViewFactory.popWindow("slow_window");
    ViewFactory.closeAllWindow(["many_window"]);
    expect(getScreens()).toEqual(["slow_window.empty", "many_window.true", "other_window.false"]);
    expect(ViewFactory.getAllViews(true)).toHaveLength(1);
    ViewFactory.closeWindow(SlowWindow);
    slowPrefab({ name: "slow" });
    await play(0.5);
    expect(getScreens()).toEqual(["many_window.true", "other_window.false"]);
    ViewFactory.onMemoryWarning();
    expect(getScreens()).toHaveLength(2);
    ViewFactory.$memoryWarningClean = true;
    ViewFactory.onMemoryWarning();
    expect(getScreens()).toEqual(["many_window.true"]);
  });

  it("gives up on a screen that takes too long, and ignores its late prefab", async () => {
    ViewFactory.popWindow("slow_window");
    await play(8.4);
    expect(getScreens()).toEqual(["slow_window.empty"]);
    await play(0.2);
    expect(getScreens()).toEqual([]);
    slowPrefab({ name: "slow" });
    await play(0.5);
    expect(getScreens()).toEqual([]);
  });

  it("keeps waiting while a slow connection still delivers files", async () => {
    const alive = vi.spyOn(downloadQueue, "isReceiving", "get").mockReturnValue(true);
    ViewFactory.popWindow("slow_window");
    await play(30);
    expect(getScreens()).toEqual(["slow_window.empty"]);
    alive.mockRestore();
    await play(1.1);
    expect(getScreens()).toEqual([]);
    slowPrefab({ name: "slow" });
    await play(0.1);
  });

  it.each([
    ["closed", () => ViewFactory.closeWindow("slow_window")],
    ["destroyed with its scene", () => openEmptyScene("next_scene")],
  ])("doesn't show a loading indicator for a screen that is %s while it loads", async (_how, end) => {
    const onLate = vi.fn();
    loadingTracker.onLateChange = onLate;
    touches.tap(game.scene);
    ViewFactory.popWindow("slow_window");
    end();
    await play(2);
    expect(onLate.mock.calls).toEqual([[false]]);
    loadingTracker.onLateChange = undefined;
    slowPrefab({ name: "slow" });
    await play(0.1);
  });

  it.each([LostWindow, BrokenWindow])("removes a screen that fails, and logs the reason", async (type) => {
    const error = vi.spyOn(Log, "e").mockReturnValue();
    ViewFactory.popWindow(type, "param");
    await play(0.5);
    expect(getScreens()).toEqual([]);
    expect(error.mock.lastCall).toContainEqual(expect.any(Error));
  });

  it("logs why nothing opens", () => {
    const warning = vi.spyOn(Log, "w").mockReturnValue();
    const error = vi.spyOn(Log, "e").mockReturnValue();
    const tip = vi.spyOn(UIUtils, "showTip").mockReturnValue();
    ViewFactory.popWindow("nobody_window" as ComponentName);
    expect(error.mock.lastCall?.join(" ")).toContain('unknown window "nobody_window"');
    expect(tip).toHaveBeenCalledWith("nobody_window:要打开的界面未找到对应的类... ");
    ViewFactory.active = false;
    ViewFactory.popWindow("first_window");
    roots.view.destroy();
    Pages.popWindow(FirstPage);
    expect(warning.mock.calls.map((line) => line.join(" "))).toEqual([
      "[ViewFactory/Main] showView first_window cancel, factory not active...",
      "[TestPages] showView first_page fail, viewRoot invalid...",
    ]);
    expect(getScreens()).toEqual([]);
  });

  it("pauses the background download while a screen loads, and a little longer", async () => {
    ViewFactory.popWindow("slow_window");
    expect([...AssetsDownload.pauseKeys]).toContain(`loadRes:${SlowWindow.resPath}`);
    await play(0.1);
    slowPrefab({ name: "slow" });
    await play(0.1);
    expect([...AssetsDownload.pauseKeys]).toEqual(["time"]);
    await play(2.1);
    expect(AssetsDownload.pause).toBe(false);
  });

  it("uses the prefab that the remote configuration names", async () => {
    UIPropsUpdater.addConfig("moved_window", { resPath: "prefab/test/any" });
    ViewFactory.popWindow(MovedWindow);
    await play(0.5);
    expect(getScreens()).toEqual(["moved_window.true"]);
  });

  it("opens a window without a class by its registered properties", async () => {
    const warning = vi.spyOn(Log, "w").mockReturnValue();
    ViewFactory.showCustomView("poster");
    expect(warning.mock.calls[0]).toContain("fail, staticConfig invalid...");
    ViewCustom.regStaticProps("poster", { resPath: "prefab/test/any", mask: 100, autoRelease: false });
    ViewFactory.showCustomView("poster", { param: "p" });
    await play(0.5);
    const [poster] = getWindows();
    expect(poster.showParam).toBe("p");
    expect(poster.mask).toBe(100);
    expect(poster.autoRelease).toBe(true);
  });
});

describe("several factories", () => {
  const send = (request?: Partial<ViewRequest>) =>
    Notifier.trigger(FrameEvent.VIEW_EVENT, request as ViewRequest);

  it("handle the requests on the event bus, each factory its own", async () => {
    const error = vi.spyOn(Log, "e").mockReturnValue();
    send({ action: "show", name: "first_window", param: "a", uiProps: { clickHide: true } });
    send({ action: "show", name: "first_page", vFactory: "TestPages" });
    await play(0.5);
    expect(getScreens()).toEqual(["first_window.true"]);
    expect(Pages.getAllViewsInfo()).toEqual(["first_page.true"]);
    expect(getWindows()[0].names).toEqual(["a"]);
    send({ action: "hide", name: "first_window" });
    expect(getScreens()).toEqual([]);
    expect(Pages.getAllViewsInfo()).toEqual(["first_page.true"]);
    send({ action: "hideAll", vFactory: "TestPages" });
    expect(Pages.getAllViewsInfo()).toEqual(["first_page.false"]);
    expect(error).not.toHaveBeenCalled();
    send();
    send({ action: "dance" as "show" });
    expect(new Set(error.mock.calls.map((line) => line[1]))).toEqual(
      new Set(["VIEW_EVENT params invalid!", "VIEW_EVENT params.action invalid!"]),
    );
  });

  it("find their roots in each new scene, and keep the order of the roots", async () => {
    ViewFactory.popWindow("first_window");
    Pages.popWindow(FirstPage);
    await play(0.5);
    const [window] = getWindows();
    roots = openEmptyScene("next_scene");
    expect(window.isAlive).toBe(false);
    expect(getScreens()).toEqual([]);
    ViewFactory.popWindow("first_window");
    Pages.popWindow(FirstPage);
    expect((roots.window.children[0] as ViewProxy).viewFactory).toBe(ViewFactory);
    expect((roots.view.children[0] as ViewProxy).viewFactory).toBe(Pages);
    expect(ViewFactoryClass.ViewFactorys.filter(({ viewRoot }) => viewRoot)).toEqual([ViewFactory, Pages]);
    expect(game.scene.name).toBe("next_scene");
  });
});

it("a screen that a button opens is loaded in advance with its parts, but only if the game is being drawn", async () => {
  const paths = [AwaitedWindow.resPath, AwaitedWindow.dependentAssets[0].path];
  addPrefabs(Object.fromEntries(paths.map((path) => [path, { name: path }])));
  const getLoadedStates = () => paths.map((path) => assets.get(path, "prefab") !== undefined);
  preloadScreen("awaited_window" as ComponentName);
  await play(1);
  expect(getLoadedStates()).toEqual([false, false]);
  screenReveal.isEnabled = true;
  preloadScreen("awaited_window" as ComponentName);
  await play(1);
  screenReveal.isEnabled = false;
  expect(getLoadedStates()).toEqual([true, true]);
});
