import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { component, countUpdatedComponents, getComponentName } from "#engine/component";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import type { NodeData } from "#engine/prefab";
import { scheduler } from "#engine/scheduler";
import { touches } from "#engine/touch";
import { tweens } from "#engine/tween";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType, DisplayType, TouchMode } from "#scripts/client_core/screens/ui_enum";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import type { ViewProxy } from "#scripts/client_core/screens/view_proxy";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { addPrefabs, openEmptyScene, play } from "./test_scene";

/** Calls of lifecycle methods that the test's windows have received, in order. */
let calls: string[];

class TestWindow extends BaseWindow {
  static resPath = "prefab/test/window";
  static nodeConfig = { windowNode: "panel" };
  override mask = 204;

  override onShow(param?: { name?: string }) {
    calls.push(`show ${param?.name ?? ""}`);
  }
  override onShowStart() {
    calls.push("show start");
  }
  override onShowFinish() {
    calls.push("show finish");
  }
  override onClose(...args: unknown[]) {
    calls.push(`close ${args}`);
  }
  override onHideStart() {
    calls.push("hide start");
  }
  override onHideFinish() {
    calls.push("hide finish");
  }
}

@component("plain_window")
class PlainWindow extends TestWindow {}

@component("growing_window")
class GrowingWindow extends TestWindow {
  override animType = AnimationType.Scale;
}

@component("kept_window")
class KeptWindow extends TestWindow {
  override autoRelease = false;
  override animType: AnimationType | string = "fadeIn";
}

/** A component that listens to the event bus as soon as it is created, before its window is shown. */
@component("eager_part")
class EagerPart extends BaseComponent {
  override initParse() {
    super.initParse();
    Notifier.listen(FrameEvent.SYS_ON_SHOW, this.initParse, this);
  }
}

const data: NodeData = {
  name: "prefab_root",
  width: 720,
  height: 1280,
  components: [{ type: getComponentName(EagerPart) }],
  children: [
    { name: "panel", width: 400, height: 300 },
    {
      name: "help",
      x: 300,
      width: 60,
      height: 60,
      components: [{ type: "Button" }],
    },
  ],
};

let root: Node;

beforeEach(() => {
  calls = [];
  root = openEmptyScene().window;
  addPrefabs({ "prefab/test/window": data });
});

afterEach(() => {
  vi.restoreAllMocks();
  SystemInfo.uiWindowShowNextFrame = 1;
});

async function openWindow<Kind extends BaseWindow>(type: new () => Kind, param?: unknown, uiProps?: object) {
  ViewFactory.popWindow(type, param, uiProps as Record<string, unknown>);
  await play(1);
  const proxy = root.children.at(-1) as ViewProxy;
  return { proxy, window: proxy.getMainComp() as unknown as Kind };
}

function countNodes(node: Node): number {
  return 1 + node.children.reduce((sum, child) => sum + countNodes(child), 0);
}

describe("the life of a window", () => {
  it("reports its steps to itself, its opener and the bus once, however often it is closed", async () => {
    const closeCallback = vi.fn(function (this: unknown, _result: unknown) {});
    const events: string[] = [];
    const recordEvent = (event: string) => (window: BaseWindow) =>
      events.push(`${event} ${window.node.name}`);
    Notifier.listen(FrameEvent.VIEW_SHOW_FINISH, recordEvent("shown"), events);
    Notifier.listen(FrameEvent.VIEW_HIDE_FINISH, recordEvent("hidden"), events);
    const { proxy, window } = await openWindow(KeptWindow, { name: "a", closeCallback });
    expect(window.isFinish).toBe(true);
    window.close(7, 8);
    window.close(9);
    expect(window.isShow).toBe(false);
    expect(window.isFinish).toBe(false);
    expect(proxy.active).toBe(true);
    await play(0.5);
    window.close(10);
    expect(calls).toEqual(["show a", "show start", "show finish", "close 7,8", "hide start", "hide finish"]);
    expect(closeCallback.mock.calls).toEqual([[7]]);
    expect(closeCallback.mock.contexts[0]).toBe(window);
    expect(events).toEqual(["shown kept_window", "hidden kept_window"]);
    expect(proxy.active).toBe(false);
    Notifier.ignoreScope(events);
  });

  it("shows a kept window again in its original state, without its old callback", async () => {
    const closeCallback = vi.fn();
    const { proxy, window } = await openWindow(KeptWindow, { closeCallback });
    window.close();
    await play(0.5);
    const again = await openWindow(KeptWindow, { name: "b" });
    expect(again.proxy).toBe(proxy);
    window.animType = AnimationType.None;
    window.close();
    await play(0.5);
    expect(closeCallback).toHaveBeenCalledTimes(1);
    // The closing animation has left the panel transparent, and this time no animation fades it in.
    await openWindow(KeptWindow);
    expect(window.windowNode?.opacity).toBe(255);
  });

  it("stays if its callback opens it again, or if it is opened while it closes", async () => {
    const closeCallback = () => ViewFactory.popWindow(PlainWindow, { name: "next" });
    const { window } = await openWindow(PlainWindow, { closeCallback });
    window.close();
    await play(0.5);
    expect(window.isAlive).toBe(true);
    expect(window.isShow).toBe(true);
    expect(window.showParam.name).toBe("next");
    const { window: kept } = await openWindow(KeptWindow);
    kept.close();
    await play(0.1);
    ViewFactory.popWindow(KeptWindow);
    await play(1);
    expect(kept.isShow).toBe(true);
    expect(kept.root?.active).toBe(true);
    expect(kept.windowNode?.opacity).toBe(255);
  });

  it("closes, and those below it too, even if its opener's callback fails", async () => {
    const error = vi.spyOn(Log, "e").mockReturnValue();
    const closeCallback = () => {
      throw new Error("opener");
    };
    await openWindow(PlainWindow);
    await openWindow(GrowingWindow, { closeCallback });
    ViewFactory.closeAllWindow();
    expect(root.children).toEqual([]);
    expect(error).toHaveBeenCalledOnce();
  });

  it("closes if it fails to show its data, because it would block all touches", async () => {
    const error = vi.spyOn(Log, "e").mockReturnValue();
    const { window } = await openWindow(PlainWindow);
    vi.spyOn(PlainWindow.prototype, "onShow").mockImplementation(() => {
      throw new Error("show");
    });
    ViewFactory.popWindow(PlainWindow);
    expect(window.isAlive).toBe(false);
    ViewFactory.popWindow(PlainWindow);
    await play(1);
    expect(root.children).toEqual([]);
    expect(error).toHaveBeenCalledTimes(2);
  });

  it("can be closed before its first frame, or by itself while it is being shown", async () => {
    const closeCallback = vi.fn();
    ViewFactory.popWindow(PlainWindow, { closeCallback });
    while (!(root.children[0] as ViewProxy).getMainComp()) await play(0.05);
    ViewFactory.closeWindow(PlainWindow);
    await play(0.5);
    expect(closeCallback).toHaveBeenCalledTimes(1);
    vi.spyOn(PlainWindow.prototype, "onShow").mockImplementation(function (this: BaseWindow) {
      this.close();
    });
    ViewFactory.popWindow(PlainWindow);
    await play(0.5);
    expect(root.children).toEqual([]);
    expect(calls).not.toContain("show finish");
  });

  it("closes by itself after `hideTime`, counted from its last opening", async () => {
    class Timed extends TestWindow {
      override hideTime = 3;
    }
    const { window } = await openWindow(Timed);
    await play(1.5);
    window.show();
    await play(2.5);
    expect(window.isShow).toBe(true);
    await play(0.6);
    expect(window.isAlive).toBe(false);
  });

  it("leaves nothing behind after a hundred windows", async () => {
    const countRemainingObjects = () => ({
      listeners: Notifier.count(),
      timers: scheduler.size,
      tweens: tweens.size,
      updating: countUpdatedComponents(),
      nodes: countNodes(game.scene),
      blocks: (root.children as ViewProxy[]).map(({ topBlock, bottomBlock }) => [topBlock, bottomBlock]),
    });
    const openAndCloseAll = async (seconds: number, responds = true) => {
      const types = [PlainWindow, GrowingWindow, KeptWindow];
      for (const type of types) ViewFactory.popWindow(type, {}, { animBlockTime: 0.2 });
      if (responds) await new Promise(setImmediate);
      await play(seconds);
      for (const type of types) ViewFactory.closeWindow(type);
    };
    await openAndCloseAll(1);
    await play(3);
    const before = countRemainingObjects();
    expect(before.blocks).toEqual([[0, 1]]);
    // Close some windows while they load, before they are handed over, before their first frame, or during
    // their animation.
    for (let i = 0; i < 100; i++) await openAndCloseAll((i % 10) / 20, i < 50);
    await play(3);
    expect(countRemainingObjects()).toEqual(before);
  });
});

describe("the appearance of a window", () => {
  it("has no backdrop before its content is filled in", async () => {
    const drawn: boolean[] = [];
    const stop = game.onFrameEnd(() => {
      const [proxy] = root.children as ViewProxy[];
      if (proxy?.opacity && proxy.getChildByName("mask")) drawn.push(calls.includes("show "));
    });
    await openWindow(PlainWindow);
    stop();
    expect(drawn).toContain(true);
    expect(drawn).not.toContain(false);
  });

  it.each<[mask: number | undefined, type: DisplayType, resolved: DisplayType, backdrop: number]>([
    [undefined, DisplayType.Unknow, DisplayType.FreeFloat, 0],
    [0, DisplayType.Unknow, DisplayType.FreeFloat, 0],
    [10, DisplayType.Unknow, DisplayType.MaskOpacity, 0],
    [204, DisplayType.Unknow, DisplayType.MaskOpacity, 204],
    [0, DisplayType.FullCover, DisplayType.FullCover, 0],
  ])(
    "with mask %s and type %i, resolves to type %i and has a backdrop of opacity %i",
    async (mask, type, resolved, backdrop) => {
      class Masked extends TestWindow {
        override mask = mask as number;
        override displayType = type;
      }
      const { proxy, window } = await openWindow(Masked);
      expect(window.displayType).toBe(resolved);
      expect(window.hideBottom).toBe(type === DisplayType.FullCover);
      expect(proxy.children[0].name === "mask" ? proxy.children[0].opacity : 0).toBe(0);
      expect(proxy.getChildByName("mask")?.opacity ?? 0).toBe(backdrop);
    },
  );

  it.each<[string, AnimationType | string, AnimationType | string, frameRate: number, string[]]>([
    ["none", AnimationType.None, "unknow", 60, ["none", "none"]],
    ["grows, and disappears immediately", AnimationType.Scale, "unknow", 60, ["scaleOut", "none"]],
    ["doesn't shrink even if configured", AnimationType.Scale, "scaleOut", 60, ["scaleOut", "none"]],
    ["doesn't grow on a slow device", AnimationType.Scale, "unknow", 31, ["none", "none"]],
    ["slides both ways", AnimationType.ScreenTopInto, "unknow", 60, ["screenTopInto", "screenTopInto"]],
    ["opens and closes by key", "fadeIn", "screenLeftInto", 60, ["fadeIn", "screenLeftInto"]],
    ["an unknown number", 99 as AnimationType, "unknow", 60, ["none", "none"]],
  ])("plays its animations: %s", (_, animType, hideAnimType, rate, keys) => {
    vi.spyOn(core, "getModule").mockReturnValue({ getLocalFrameRate: () => rate } as object);
    const window = Object.assign(new TestWindow(), { animType, hideAnimType });
    window.updateWinAnimShow();
    expect([window.getAnimationKey(), window.getAnimationKey(true)]).toEqual(keys);
  });

  it("is open immediately without an animation", async () => {
    ViewFactory.popWindow(PlainWindow);
    const proxy = root.children[0] as ViewProxy;
    while (!proxy.getMainComp()?.isShow) await play(0.01, 0.01);
    const window = proxy.getMainComp() as unknown as PlainWindow;
    expect(window.isFinish).toBe(true);
    expect(proxy.topBlock).toBe(0);
    await play(0.05);
    expect(window.windowNode?.scale).toBe(1);
  });

  it("accepts values for its own fields, and no others", async () => {
    const { window } = await openWindow(
      PlainWindow,
      {},
      { hideTime: 7, animBlockTime: 1, close: 1, touchEnabled: false },
    );
    expect(window.hideTime).toBeUndefined();
    expect(window.animBlockTime).toBe(1);
    expect(window.close).toBeTypeOf("function");
    const began = vi.spyOn(window, "onTouchBegan");
    touches.tap(window.node);
    expect(began).not.toHaveBeenCalled();
  });
});

describe("touches on a window", () => {
  const touch = (x: number, y: number, toX = x, toY = y) => {
    touches.start(1, x, y);
    touches.end(1, toX, toY);
  };

  it.each<[string, TouchMode, clickHide: boolean, [number, number, number?, number?], closes: boolean]>([
    ["beside the panel", TouchMode.Screen, true, [0, 300], true],
    ["beside the prefab, on a longer screen", TouchMode.Screen, true, [0, 700], true],
    ["on the panel", TouchMode.Screen, true, [0, 0], false],
    ["from the panel outwards", TouchMode.Screen, true, [0, 0, 0, 300], false],
    ["from outside onto the panel", TouchMode.Window, true, [0, 300, 0, 0], true],
    ["on a button beside the panel", TouchMode.Screen, true, [300, 0], false],
    ["on the panel of a window that lets touches pass", TouchMode.None, true, [0, 0], true],
    ["beside the panel of a window that only closes by button", TouchMode.Screen, false, [0, 300], false],
  ])("%s", async (_, touchMode, clickHide, places, closes) => {
    game.resize(720, 1560);
    class Touched extends TestWindow {
      override touchMode = touchMode;
      override clickHide = clickHide;
    }
    const { window } = await openWindow(Touched);
    touch(...places);
    expect(window.isAlive).toBe(!closes);
    game.resize(720, 1280);
  });

  it("do nothing while it opens, and never reach what is below it", async () => {
    const below = vi.fn();
    const hall = game.scene.addChild(new Node("hall"), 0);
    hall.setSize(720, 1280);
    hall.on("touch-start", below);
    class Fading extends TestWindow {
      override animType = "fadeIn";
      override clickHide = true;
    }
    ViewFactory.popWindow(Fading);
    const proxy = root.children[0] as ViewProxy;
    while (!proxy.topBlock) await play(0.05);
    await play(0.1);
    touch(0, 300);
    expect(proxy.getMainComp()?.isShow).toBe(true);
    await play(0.5);
    expect(proxy.topBlock).toBe(0);
    expect(proxy.bottomBlock).toBe(1);
    touch(0, 300);
    await play(0.5);
    expect(proxy.isValid).toBe(false);
    expect(below).not.toHaveBeenCalled();
    touch(0, 300);
    expect(below).toHaveBeenCalledOnce();
  });

  it("are accepted again if the window stops taking touches while it opens", async () => {
    ViewFactory.popWindow(GrowingWindow);
    const proxy = root.children[0] as ViewProxy;
    while (!proxy.getMainComp()?.isShow) await play(0.05);
    expect(proxy.topBlock).toBe(1);
    ViewFactory.popWindow(GrowingWindow, {}, { touchEnabled: false });
    await play(1);
    expect(proxy.topBlock).toBe(0);
  });

  it("are blocked no longer than `animBlockTime`", async () => {
    const { proxy, window } = await openWindow(GrowingWindow);
    window.setInputBlock(true, true, 0.2);
    // Stop all timers, as some windows do when they open.
    window.unscheduleAll();
    expect(proxy.topBlock).toBe(1);
    await play(0.25);
    expect(proxy.topBlock).toBe(0);
    window.close();
    ViewFactory.popWindow(GrowingWindow);
    const next = root.children.at(-1) as ViewProxy;
    while (!next.getMainComp()?.isShow) await play(0.05);
    await play(0.3);
    // The opening animation is still running.
    expect(next.topBlock).toBe(0);
    expect((next.getMainComp() as BaseWindow | undefined)?.isFinish).toBe(false);
  });
});
