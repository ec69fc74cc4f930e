/*
 * Checks the helpers that show images, figures, messages and nodes, with the arrival of assets
 * under the test's control. The mocked loaders only remember a callback by path, and the test
 * finishes each load when it likes, in any order and with an error if needed. Retaining and
 * releasing assets is replaced by counting, so a test can compare which paths are still in use.
 * Windows are checked through the view events that the helpers send. A new scene with a canvas is
 * started before each test, and the mocks are restored after it.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { Asset } from "#engine/assets/assets";
import { component } from "#engine/component";
import { parseFigure } from "#engine/figures/figure";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import { instantiate, Prefab } from "#engine/prefab";
import { SpriteFrame } from "#engine/sprite_frame";
import { touches } from "#engine/touch";
import "#engine/widgets/all";
import { Skeleton } from "#engine/widgets/skeleton";
import { Sprite } from "#engine/widgets/sprite";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { FrameEvent, type ViewRequest } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Log } from "#scripts/client_core/reports/log";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { UIComponent } from "#scripts/client_core/screens/ui_component";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

/**
 * Callbacks by path. Loading the same path again replaces the earlier callback, and finishing a
 * load doesn't remove its entry.
 */
const pendingLoads = new Map<string, (error?: Error) => void>();
/** Number of uses of each asset, by path. */
const useCounts: Record<string, number> = {};

/** Lets the test decide when, and in which order, assets arrive. */
function holdLoads(
  operation: "loadSpriteFrame" | "loadSkeleton" | "loadPrefab",
  make: (path: string) => unknown,
) {
  // The mock returns without calling back, so the helper under test has to cope with a wait. The
  // asset is only made when the load is finished without an error.
  vi.spyOn(AssetsLoader, operation).mockImplementation((path: unknown, done: unknown) => {
    const callback = done as (error?: Error, asset?: unknown) => void;
    pendingLoads.set(String(path), (error) =>
      error ? callback(error) : callback(undefined, make(String(path))),
    );
  });
}

/**
 * A path that was never requested is silently ignored, so a wrong path only shows up in the
 * expectations that follow.
 */
const finishLoad = (path: string, error?: Error) => pendingLoads.get(path)?.(error);
const createFrame = (path: string) => new SpriteFrame(path, 10, 10);

beforeEach(() => {
  const changeUseCount = (change: number) => (asset: Asset) => {
    const { path } = asset as { path: string };
    // A path stays in the record after its last release, with a count of 0. So an empty record
    // means that no asset was ever retained, while a 0 means that all its uses have ended.
    useCounts[path] = (useCounts[path] ?? 0) + change;
  };
  vi.spyOn(AssetsLoader, "retainAssetRef").mockImplementation(changeUseCount(1));
  vi.spyOn(AssetsLoader, "releaseAssetRef").mockImplementation(changeUseCount(-1));
  holdLoads("loadSpriteFrame", createFrame);
  holdLoads("loadSkeleton", (path) => parseFigure("<svg/>", path));
  game.runScene(new Node("scene"));
  game.scene.addChild(instantiate({ name: "Canvas", components: [{ type: "Canvas" }] }));
  // Forget the assets of the previous test, because the previous scene has released them.
  pendingLoads.clear();
  for (const path of Object.keys(useCounts)) delete useCounts[path];
});

afterEach(() => vi.restoreAllMocks());

describe("an image by path", () => {
  const addSprite = () => game.scene.addChild(new Node("icon")).addComponent(Sprite);

  it("is the one that was requested last, whatever arrives last", () => {
    const sprite = addSprite();
    const done = vi.fn();
    UIUtils.setTexture(sprite, "a", done);
    // The target can be the sprite or its node. Both stand for the same sprite, so this request
    // replaces the one for "a".
    UIUtils.setTexture(sprite.node, "b", done);
    finishLoad("b");
    finishLoad("a");
    expect(sprite.frame?.path).toBe("b");
    UIUtils.setTexture(sprite, "c");
    // A frame that is given directly also outdates a pending load, so "c" must not replace it when
    // it arrives.
    UIUtils.setTexture(sprite, createFrame("given"));
    finishLoad("c");
    expect(sprite.frame?.path).toBe("given");
    // The callback runs for the outdated "a" too, and without an error. It tells that the load is
    // over, not that the image is shown.
    expect(done.mock.calls).toEqual([
      [undefined, sprite],
      [undefined, sprite],
    ]);
    // The last argument decides in place of the request order: "e" was requested last but is
    // refused, and "d" is shown although a newer request exists.
    UIUtils.setTexture(sprite, "d", done, () => true);
    UIUtils.setTexture(sprite, "e", done, () => false);
    finishLoad("e");
    finishLoad("d");
    expect(sprite.frame?.path).toBe("d");
  });

  it("that can't be loaded keeps the old one, and a destroyed sprite gets none", () => {
    const warning = vi.spyOn(Log, "w").mockReturnValue();
    const sprite = addSprite();
    const done = vi.fn();
    UIUtils.setTexture(sprite, "lost", done);
    finishLoad("lost", new Error("404"));
    UIUtils.setTexture(sprite, "late", done);
    sprite.node.destroy();
    finishLoad("late");
    // Both cases reach the callback as "error", but only the failed load is also logged; a sprite
    // destroyed during the load is not worth a warning.
    expect(done.mock.calls).toEqual([
      ["error", sprite],
      ["error", sprite],
    ]);
    // The destroyed sprite and a node without a sprite are turned down with a warning of their
    // own.
    UIUtils.setTexture(sprite, "x");
    UIUtils.setTexture(new Node(), "y");
    expect(warning.mock.calls).toEqual([
      ["GF.setTexture error :  load error ! ", "lost"],
      ["GF.setTexture error : invalid sprite or img ! ", "x"],
      ["GF.setTexture error : invalid sprite or img ! ", "y"],
    ]);
    expect(useCounts).toEqual({});
  });

  it("is kept for a while after it was replaced, and released with the sprite", () => {
    const show = (sprite: Sprite, ...names: string[]) => {
      // One frame object per name, so that showing "1" again means the same asset and not a second
      // one with an equal path.
      const frames = new Map(names.map((name) => [name, createFrame(name)]));
      for (const name of names) UIUtils.setSpriteFrame(sprite, frames.get(name), true);
    };
    const sprite = addSprite();
    show(sprite, "1", "2", "1", "2", "3", "4", "5", "6", "7");
    // Repeated images are counted once. Seven different ones are held at this point, the shown one
    // included; the eighth pushes out the oldest, "1".
    expect(useCounts).toEqual({ 1: 1, 2: 1, 3: 1, 4: 1, 5: 1, 6: 1, 7: 1 });
    show(sprite, "8");
    expect(useCounts).toMatchObject({ 1: 0, 2: 1, 8: 1 });
    sprite.node.destroy();
    expect(Object.values(useCounts).every((count) => count === 0)).toBe(true);

    const size = SystemInfo.compAssetPoolSize;
    // With a pool size of 0, a replaced image is released at once: "9" drops to 0 while "10" is
    // shown. The size is shared by all sprites, so it is put back afterwards.
    SystemInfo.compAssetPoolSize = 0;
    show(addSprite(), "9", "10");
    SystemInfo.compAssetPoolSize = size;
    expect(useCounts).toMatchObject({ 9: 0, 10: 1 });
  });
});

it("a figure by path is shown if it is still wanted, and its caller is always notified", () => {
  const skeleton = game.scene.addChild(new Node("hero")).addComponent(Skeleton);
  const report = vi.fn();
  vi.spyOn(core, "getModule").mockReturnValue({ uploadLogTimely: report } as object);
  const done = vi.fn();
  UIUtils.setSpine(skeleton, "old", done);
  UIUtils.setSpine(skeleton, "new", done);
  // The newer request arrives first, so the older figure must not replace it afterwards.
  finishLoad("new");
  finishLoad("old");
  expect(skeleton.path).toBe("new");
  UIUtils.setSpine(skeleton, "refused", done, () => false);
  finishLoad("refused");
  UIUtils.setSpine(skeleton, "lost", done, undefined, true);
  finishLoad("lost", new Error("404"));
  // Each request is answered once. The third value tells if the figure was accepted, so a caller
  // can tell an outdated or refused figure, which comes with data but false, from a failed load,
  // which comes with an error and no data.
  expect(done.mock.calls.map(([error, data, accepted]) => [error?.message, data?.path, accepted])).toEqual([
    [undefined, "new", true],
    [undefined, "old", false],
    [undefined, "refused", false],
    ["404", undefined, false],
  ]);
  expect(report.mock.calls).toEqual([['error_res:{"path":"lost","errMsg":"404"}', "err_fight_res"]]);
});

describe("messages to the player", () => {
  const openedWindows: ViewRequest[] = [];
  const listen = (request: ViewRequest) => void openedWindows.push(request);

  beforeEach(() => {
    // The list is emptied in place, because `listen` pushes into this same array.
    openedWindows.length = 0;
    Notifier.listen(FrameEvent.VIEW_EVENT, listen);
  });
  // The listener has to be removed with the same function that was added, or it would collect each
  // later window several times.
  afterEach(() => Notifier.ignore(FrameEvent.VIEW_EVENT, listen));

  it("a toast opens once its window is registered, and optionally only if no other is open", () => {
    const warning = vi.spyOn(Log, "w").mockReturnValue();
    // Nothing is registered as "msg_box_tip" yet, so no event is sent.
    UIUtils.showTip("too early");
    expect(openedWindows).toEqual([]);
    component("msg_box_tip")(class extends BaseView {});
    UIUtils.showTip("");
    expect(warning.mock.lastCall).toEqual(["showTip", "tip is empty"]);
    let windows: object[] = [];
    // `findWindow` reads the variable at each call, so assigning a new list below changes what the
    // helper sees.
    vi.spyOn(core.UIModule, "getModule").mockReturnValue({ findWindow: () => windows } as object);
    UIUtils.showTip("first", false);
    windows = [{}];
    // False means that the toast gives way to an open one, so "second" is dropped. "third" leaves
    // the argument out and opens anyway. The offset is 160 unless the caller gives one.
    UIUtils.showTip("second", false);
    UIUtils.showTip("third", undefined, 450);
    expect(openedWindows).toEqual([
      { action: "show", name: "msg_box_tip", param: { text: "first", offsetY: 160 } },
      { action: "show", name: "msg_box_tip", param: { text: "third", offsetY: 450 } },
    ]);
  });

  it("a loading window has a text, and can be closed", () => {
    UIUtils.showLoading("i18n_1", 3, 100);
    UIUtils.showLoading();
    UIUtils.closeLoading();
    // `toEqual` treats a key with the value undefined like a missing one, so the second entry
    // doesn't show whether the event has a `mask` key.
    expect(openedWindows).toEqual([
      { action: "show", name: "loading_window", param: { info: "i18n_1", duration: 3, mask: 100 } },
      { action: "show", name: "loading_window", param: { info: "加载中...", duration: undefined } },
      { action: "hide", name: "loading_window" },
    ]);
  });

  it("the platform's dialog gets texts instead of text keys", () => {
    const showModal = vi.fn();
    const services: Record<string, object> = {
      Frame: { showModal },
      I18N: { getCfgString: (key: string) => `<${key}>` },
    };
    vi.spyOn(core, "getModule").mockImplementation((name: string) => services[name]);
    const options = { title: "i18n_1", content: "i18n_2", cancelText: "", showCancel: true };
    UIUtils.showModal(options);
    UIUtils.showModal("title", "content");
    expect(showModal.mock.calls).toEqual([
      [{ ...options, title: "<i18n_1>", content: "<i18n_2>" }],
      ["title", "content"],
    ]);
    // The helper must put the texts into a copy. Changing the caller's object would turn its keys
    // into texts, which a second call would then look up as keys.
    expect(options.title).toBe("i18n_1");
  });
});

describe("nodes", () => {
  it("are found by path, and created on the way", () => {
    const warning = vi.spyOn(Log, "w").mockReturnValue();
    const canvas = UIUtils.getCanvas() as Node;
    expect(canvas.name).toBe("Canvas");
    // With true the result is the canvas component, otherwise its node.
    expect(UIUtils.getCanvas(true)?.node).toBe(canvas);
    expect(UIUtils.getNodeByPath("a.b", canvas)).toBeUndefined();
    expect(warning.mock.calls).toEqual([["getNodeByPath fail:", "a.b", "b"]]);
    // The last argument creates the nodes that are missing. The empty part between the two dots is
    // skipped, so the same node is found as "a.b.c".
    const made = UIUtils.getNodeByPath("a..b.c", canvas, true);
    expect(canvas.find("a.b.c")).toBe(made);
  });

  it("are bound before they are shown, and pass the assets in their prefab to their screen", () => {
    @component("bound_cell")
    class BoundCell extends BaseComponent {
      /**
       * These fields have no initial values. They are filled by the keys that the `ui_component`
       * entry lists, so the names here and there must match.
       */
      rowPrefab: Prefab;
      star: SpriteFrame;
    }
    const row = new Prefab({ name: "row" });
    const prefab = new Prefab(
      {
        name: "cell",
        components: [
          {
            type: "ui_component",
            values: {
              dependsPfbsToThis: [{ key: "rowPrefab", prefabItem: row }],
              dependsImgsToThis: [{ key: "star", spriteItem: "images/star" }],
            },
          },
          { type: "bound_cell" },
        ],
      },
      "prefab/cell",
    );
    const cell = UIUtils.instantiate(prefab);
    // Copying a node that came from a prefab counts as another use of that prefab, so the count is
    // 2 until each of the nodes is destroyed.
    const copy = UIUtils.instantiate(cell);
    for (const node of [cell, copy]) {
      const screen = node.getComponent(BoundCell);
      expect(screen?.rowPrefab).toEqual(row);
      expect(screen?.star.path).toBe("images/star");
      expect(node.getComponent(UIComponent)).toBeDefined();
    }
    expect(useCounts).toEqual({ "prefab/cell": 2 });
    cell.destroy();
    copy.destroy();
    expect(useCounts).toEqual({ "prefab/cell": 0 });
  });

  it("for the parts of a page are created one per frame, unless their parent is gone", () => {
    @component("page_part")
    class PagePart extends BaseView {
      /**
       * The path under which the part's prefab is requested; the test finishes the load by the
       * same path.
       */
      static resPath = "prefab/page_part";
    }
    holdLoads("loadPrefab", () => new Prefab({ name: "part" }));
    const parents = [new Node("stays"), new Node("goes"), new Node("goes")].map((node) =>
      game.scene.addChild(node),
    );
    const done = vi.fn();
    // Three parts are requested at once. One parent is destroyed before the first frame and
    // another after two frames, so only the first parent gets its part, and only that request
    // reaches the callback.
    for (const parent of parents) UIUtils.addView("page_part", parent, { page: 1 }, done);
    parents[1].destroy();
    game.step(0.1);
    finishLoad("prefab/page_part");
    game.step(0.1);
    finishLoad("prefab/page_part");
    parents[2].destroy();
    game.step(0.1);
    const part = parents[0].children[0];
    expect(done.mock.calls).toEqual([[part]]);
    expect(part.getComponent(PagePart)?._args).toEqual([{ page: 1 }]);
  });

  it("count touches, and follow the touch that drags them", () => {
    const node = game.scene.addChild(new Node("ball"));
    node.setSize(50, 50);
    node.addComponent("Button");
    const counted = vi.fn();
    const clicked = vi.fn();
    UIUtils.counterTouch(node, 2, counted);
    UIUtils.counterTouch(node, 0, clicked);
    for (let tap = 0; tap < 6; tap++) touches.tap(node);
    // Six taps with a count of 2 give two calls, not three, and a count of 0 gives none.
    expect(counted).toHaveBeenCalledTimes(2);
    expect(clicked).toHaveBeenCalledTimes(0);

    UIUtils.assistiveTouch(node, clicked);
    touches.start(1, 0, 0);
    // A move of 50 units in all is a drag: the node follows it, and its end is no click. The
    // second touch moves by only 2 units, which still shifts the node but counts as a click.
    touches.move(1, 30, 40);
    touches.end(1, 30, 40);
    expect(node.position).toEqual({ x: 30, y: 40 });
    expect(clicked).toHaveBeenCalledTimes(0);
    touches.start(1, 30, 40);
    touches.move(1, 32, 40);
    touches.end(1, 32, 40);
    expect(node.x).toBe(32);
    expect(clicked).toHaveBeenCalledTimes(1);
  });

  it("can be hidden by opacity, and optionally by a scale of 0", () => {
    const node = new Node("hidden");
    node.active = false;
    const readState = () => [node.active, node.opacity, node.scale];
    UIUtils.setNodeVisible(node, true);
    // Showing the node also activates it, because opacity alone can't reveal an inactive node.
    expect(readState()).toEqual([true, 255, 1]);
    UIUtils.setNodeVisible(node, false);
    // Hidden this way, the node stays active; only its opacity changes. `setNodeOpacity` sets the
    // scale to 0 as well.
    expect(readState()).toEqual([true, 0, 1]);
    UIUtils.setNodeOpacity(node, false);
    expect(readState()).toEqual([true, 0, 0]);
    UIUtils.setNodeVisible(node, false, false);
    // With false as the last argument the node is deactivated instead, and opacity and scale stay
    // as they were.
    expect(readState()).toEqual([false, 0, 0]);
  });
});
