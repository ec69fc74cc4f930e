/*
 * Tests the base classes of screens: BaseComponent, BaseView and GameView. Small subclasses count
 * or log the calls that they receive, and most are attached to nodes of a scene that is built anew
 * for each test. Steps of the game or the scheduler's size show what timers do. Pages get their
 * prefabs from a stub of AssetsLoader.loadPrefab that calls back at once, so opening a page takes
 * just the steps in openPage. The page tests then follow pages through opening, replacement,
 * closing and destruction.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { type ComponentName, component } from "#engine/component";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import { instantiate, Prefab } from "#engine/prefab";
import { scheduler } from "#engine/scheduler";
import "#engine/widgets/all";
import { touches } from "#engine/touch";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { type EventName, regEvent, UIEvents } from "#scripts/client_core/events/event";
import { Notifier, NotifierCenter } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { BaseView } from "#scripts/client_core/screens/base_view";
import GameView from "#scripts/client_core/screens/game_view";
import { GameViewFactory } from "#scripts/client_core/screens/game_view_factory";
import { UIModules } from "#scripts/client_core/screens/ui";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import "#scripts/client_core/screens/ui_props_update";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";

/** Events that the game declares. The framework only triggers them. */
class PageEvents {
  VIEW_OPEN: EventName<[GameView]>;
  VIEW_CLOSE: EventName<[GameView]>;
}
// The decorator is applied as a plain call. It has to run before the next statement, which takes
// the two events out of UIEvents.
regEvent("PageTest")(PageEvents);
const { VIEW_OPEN, VIEW_CLOSE } = UIEvents as unknown as PageEvents;

beforeEach(() => {
  game.runScene(instantiate({ name: "Canvas", width: 720, height: 1280, children: [{ name: "view" }] }));
});

afterEach(() => vi.restoreAllMocks());

describe("a component", () => {
  // Counts how often its nodes are bound, and keeps the values that come with PART_A. It has no
  // handler for PART_B, which one test relies on.
  @component("plain_part")
  class PlainPart extends BaseComponent {
    heard: unknown[] = [];
    bound = 0;
    override parseNode() {
      this.bound++;
    }
    /**
     * Found by its name: fastReg joins the prefix "on" and the event's name.
     */
    onPART_A(value: unknown) {
      this.heard.push(value);
    }
  }

  const addPart = () => game.scene.addChild(new Node("part")).addComponent(PlainPart);

  it("has its registered name and a number, and is bound once", () => {
    const first = addPart();
    const second = addPart();
    expect(first.className).toBe("plain_part");
    expect(first._TAG).toBe(`[BaseComponent/plain_part.${first.insId}]`);
    expect(second.insId).toBe(first.insId + 1);
    expect(first.resPath).toBeUndefined();
    // However often parsing is requested, parseNode runs once for each component.
    first.initParse();
    expect(first.bound).toBe(1);
  });

  it("releases everything that it has requested, even if it was never shown", () => {
    const warning = vi.spyOn(Log, "w").mockReturnValue();
    // A separate center, so that these events don't reach listeners of the global Notifier.
    const bus = new NotifierCenter();
    const ended = vi.fn();
    Notifier.listen(UIEvents.VIEW_ON_DESTROY, ended);
    const part = addPart();
    // This node is never added to the scene, but its listener has to go as well when it is
    // destroyed.
    const hidden = new Node("hidden").addComponent(PlainPart);
    // PART_A gets its handler. PART_B has none, which leads to a warning instead of an exception.
    part.fastReg(bus, "on", ["PART_A", "PART_B"]);
    bus.trigger("PART_A", 7);
    expect(part.heard).toEqual([7]);
    expect(warning.mock.calls).toEqual([[part._TAG, "fastReg ", "onPART_B", "not function !"]]);

    // Taken before setTimer, so that the comparison after the destruction shows that the timer is
    // gone.
    const timers = scheduler.size;
    const late = vi.fn();
    const safe = part.safeCall(late);
    for (const listener of [part, hidden]) Notifier.listen(UIEvents.VIEW_SCENE_CHANGE, late, listener);
    // Without a delay the callback runs at once with 0, which is the first of the two calls
    // expected below.
    part.setTimer(1, late);
    safe("now");
    expect(late.mock.calls).toEqual([[0], ["now"]]);
    part.node.destroy();
    hidden.node.destroy();
    // The wrapper from safeCall does nothing once its component is destroyed. With the removed
    // listeners, this keeps the count at two.
    safe("gone");
    Notifier.trigger(UIEvents.VIEW_SCENE_CHANGE);
    expect(late).toHaveBeenCalledTimes(2);
    expect(part.isAlive).toBe(false);
    expect(part.isReleased).toBe(true);
    expect(scheduler.size).toEqual(timers);
    // Two components were destroyed, but only the one that had been in the scene announces it. The
    // tag has no number here.
    expect(ended.mock.calls).toEqual([["[BaseComponent/plain_part]"]]);
    // Registered without a scope, so it has to be removed by its function.
    Notifier.ignore(UIEvents.VIEW_ON_DESTROY, ended);
  });

  it("is counted for testers when it is destroyed", () => {
    DEBUG_MODEL = true;
    const debug = vi.spyOn(Log, "d").mockReturnValue();
    vi.spyOn(Log, "i").mockReturnValue();
    UIModules.onModuleInitEnd();
    // Two parts are destroyed in the first frame and one in the second. The logged counts are 2
    // and 1, not 2 and 3, so counting starts again with each frame.
    for (const frame of [2, 1]) {
      for (let part = 0; part < frame; part++) addPart().node.destroy();
      game.step(0.1);
    }
    DEBUG_MODEL = false;
    const logLines = debug.mock.calls.filter(([tag]) => tag === "UIModule").map((line) => line.slice(1));
    expect(logLines).toEqual(
      [2, 1].map((count) => ["[BaseComponent/plain_part]", "onDestroy  -----> ", count]),
    );
  });

  it("calls back the given number of times, immediately unless there is a delay", () => {
    const part = addPart();
    const calls = { now: vi.fn(), later: vi.fn() };
    part.setTimer(1, calls.now, 0, 2);
    part.setTimer(1, calls.later, 0.5, 2);
    // The totals after these steps are 0, 0.5, 1, 2 and 3 s. The immediate call comes on top of
    // the two repeats, so "now" is called three times, at 0, 1 and 2 s. With the delay, "later" is
    // called twice: at 0.5 s and within the step that ends at 2 s.
    const counts = [0, 0.5, 0.5, 1, 1].map((seconds) => {
      game.step(seconds);
      return [calls.now.mock.calls.length, calls.later.mock.calls.length];
    });
    expect(counts).toEqual([
      [1, 0],
      [1, 1],
      [2, 1],
      [3, 2],
      [3, 2],
    ]);
  });

  it("loads further parts into any node", () => {
    const debug = vi.spyOn(Log, "d").mockReturnValue();
    vi.spyOn(AssetsLoader, "loadPrefab").mockImplementation((path, done) => {
      if (path === "there") done?.(undefined, new Prefab({ name: "more" }));
      else done?.(new Error("no such file"));
    });
    const part = addPart();
    const made = vi.fn();
    part.loadPrefab("there", part.node, made);
    part.loadPrefab("missing", part.node, made);
    expect(part.node.children.map((child) => child.name)).toEqual(["more"]);
    // The callback gets the new node, and isn't called for the missing file.
    expect(made.mock.calls).toEqual([[part.node.children[0]]]);
    expect(debug).toHaveBeenCalledWith(part._TAG, "loadPrefab error", "missing", expect.any(Error));
  });
});

it("a view receives touches only while they are enabled", () => {
  @component("touched_view")
  class TouchedView extends BaseView {
    override touchEnabled = true;
    began = 0;
    override onTouchBegan() {
      this.began++;
      return true;
    }
  }
  const node = game.scene.addChild(new Node("view"));
  node.setSize(100, 100);
  const view = node.addComponent(TouchedView);
  game.step(0.1);
  touches.tap(node);
  // Takes effect at once: the tap before it is counted and the one after it isn't.
  view.setTouchEnabled(false);
  touches.tap(node);
  expect(view.began).toBe(1);
});

describe("a page", () => {
  // Parameters of onShow and reasons of onClose go into one list, which also shows their order.
  @component("first_page")
  class FirstPage extends GameView {
    static resPath = "prefab/first_page";
    log: unknown[] = [];
    override onShow(param: unknown) {
      this.log.push(param);
    }
    override onClose(reason: unknown) {
      this.log.push(reason);
    }
  }
  component("second_page")(
    class extends GameView {
      static resPath = "prefab/second_page";
    },
  );

  // Two steps pass before the page is looked up. The result is typed as FirstPage for either page,
  // so only the first one has a log.
  const openPage = (name: ComponentName, param?: unknown) => {
    GameViewFactory.showView(name, param);
    game.step(0.1);
    game.step(0.1);
    return GameViewFactory.findView(name)[0]?.getMainComp() as unknown as FirstPage;
  };

  beforeEach(() => {
    // Pages pass a single request object, unlike the separate arguments of a component's
    // loadPrefab. The prefab is named after the last part of the path: "prefab/first_page" gives
    // "first_page".
    vi.spyOn(AssetsLoader, "loadPrefab").mockImplementation((request) => {
      const { res, complete } = request as { res: string; complete(error: undefined, prefab: Prefab): void };
      complete(undefined, new Prefab({ name: res.slice(res.lastIndexOf("/") + 1) }));
    });
  });

  it("is replaced by the next one, and is the same when it returns", () => {
    const notifications: string[] = [];
    Notifier.listen(
      VIEW_OPEN,
      (page: GameView) => void notifications.push(`+${page.className}`),
      notifications,
    );
    Notifier.listen(
      VIEW_CLOSE,
      (page: GameView) => void notifications.push(`-${page.className}`),
      notifications,
    );
    const first = openPage("first_page", 1);
    expect(first.resPath).toBe("prefab/first_page");
    openPage("second_page");
    expect(first.isShow).toBe(false);
    expect(first.root?.active).toBe(false);
    expect(openPage("first_page", 2)).toBe(first);
    first.close("tapped");
    first.close("again");
    // The undefined is the reason when the second page replaced this one. "again" is missing
    // because closing a closed page does nothing.
    expect(first.log).toEqual([1, undefined, 2, "tapped"]);
    // On a replacement, the new page is announced before the old one is reported as closed.
    expect(notifications).toEqual([
      "+first_page",
      "+second_page",
      "-first_page",
      "+first_page",
      "-second_page",
      "-first_page",
    ]);
    Notifier.ignoreScope(notifications);
  });

  it("is destroyed when it closes if the settings, the device or a tester require that", () => {
    // Without a return value the spy calls the real method, so the first two cases see the actual
    // modules.
    const device = vi.spyOn(core, "getModule");
    // Each function turns one reason on or off. The first does nothing and shows that a page is
    // normally kept.
    const reasons: ((on: boolean) => void)[] = [
      () => {},
      (on) => {
        SystemInfo.jumpRetainPrefabs = on ? [FirstPage.resPath] : [];
      },
      (on) => {
        device.mockReturnValue((on ? { isLowMemory: () => true } : undefined) as object);
      },
      (on) => {
        UIModules.debugAutoRelease = on;
      },
    ];
    const keptScreens = reasons.map((set) => {
      const page = openPage("first_page");
      // The reason is set after opening and before closing, since closing decides about the
      // destruction. It is taken back at once so that the next case has only its own.
      set(true);
      page.close();
      set(false);
      return page.node.isValid;
    });
    expect(keptScreens).toEqual([true, false, false, false]);
  });
});

it("a second proxy changes nothing for a view", () => {
  const error = vi.spyOn(Log, "e").mockReturnValue();
  const view = UIUtils.addScriptComponent(new Node("view"), BaseView);
  type Proxy = Parameters<BaseView["initProxy"]>[0];
  const [firstProxy, secondProxy] = [new Node("one"), new Node("other")] as Proxy[];
  view.initProxy(firstProxy, "prefab/one");
  // Neither the root nor the path of the first proxy is replaced; the call is only logged as an
  // error.
  view.initProxy(secondProxy, "prefab/other");
  expect(view.root).toEqual(firstProxy);
  expect(view.resPath).toBe("prefab/one");
  expect(error).toHaveBeenCalledWith(view._TAG, "initProxy 重复调用");
});
