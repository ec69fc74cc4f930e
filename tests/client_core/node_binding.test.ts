import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { installFakeClock } from "#engine/clock";
import { type ComponentName, component } from "#engine/component";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import { type NodeData, Prefab } from "#engine/prefab";
import { type TouchEvent, touches } from "#engine/touch";
import "#engine/widgets/all";
import type { Button } from "#engine/widgets/button";
import { EditBox } from "#engine/widgets/edit_box";
import { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import type { Toggle } from "#engine/widgets/toggle";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import type { NodeConfig } from "#scripts/client_core/binding/node_config";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { expandPath } from "#scripts/client_core/binding/node_path";
import { Log } from "#scripts/client_core/reports/log";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

let errors: unknown[][];
const time = installFakeClock();

beforeEach(() => {
  errors = [];
  vi.spyOn(Log, "e").mockImplementation((...args) => void errors.push(args));
  game.runScene(new Node("scene"));
});

afterEach(() => vi.restoreAllMocks());

const createNodeData = (name: string, type?: ComponentName, children: NodeData[] = []): NodeData => ({
  name,
  width: 40,
  height: 40,
  components: type ? [{ type }] : [],
  children,
});

/** Builds a screen around a component class. The class is bound when this returns. */
function openScreen<T extends BaseComponent>(
  type: new () => T,
  children: NodeData[],
  rootType?: ComponentName,
): T {
  const root = { ...createNodeData("screen", rootType, children), width: 400, height: 400 };
  const made = UIUtils.addScriptComponent(UIUtils.instantiate(new Prefab(root)), type);
  game.scene.addChild(made.node);
  return made as T;
}

/** Returns the logged errors, without the tag and the position. */
const getErrors = () => errors.map(([, text, key]) => [text, key]);

describe("a bound field", () => {
  @component("bound_screen")
  class BoundScreen extends BaseComponent {
    @ncg("this.window.top.star") star: Node;
    @ncg("window") window: Node;
    @ncg("window.top.title:lab") title: Label;
    @ncg({ path: "window.top.star", type: "Sprite" }) picture: Sprite;
    @ncg({ path: "window.gone", optional: true }) gone?: Node;
    @ncg({ list: "window.cup[01-03]", optional: true }) cups: Node[];
    @ncg({ list: ["window.top.star", null, "window.top.title:lab"] }) mixed: (Node | Label)[];
    @ncg({ path: "window.added", comp: "bound_part", params: { colour: { __type__: "Color", r: 255 } } })
    part: Node;
    @ncg("window.odd:xyz") odd: Node;
  }

  @component("bound_part")
  class BoundPart extends BaseComponent {
    colour = "";
  }

  it("holds the node, or the component named by the binding or by the node's suffix", () => {
    const screen = openScreen(BoundScreen, [
      createNodeData("window", undefined, [
        createNodeData("top", undefined, [
          createNodeData("title:lab", "Label"),
          createNodeData("star", "Sprite"),
        ]),
        createNodeData("cup01"),
        createNodeData("cup03"),
        createNodeData("added"),
        createNodeData("odd:xyz"),
      ]),
    ]);
    expect(screen.title).toBeInstanceOf(Label);
    expect(screen.star.name).toBe("star");
    expect(screen.picture).toBe(screen.star.getComponent("Sprite"));
    expect(screen.gone).toBeUndefined();
    expect(screen.cups.map((cup) => cup?.name)).toEqual(["cup01", undefined, "cup03"]);
    expect(screen.mixed).toEqual([screen.star, null, screen.title]);
    expect(screen.part.getComponent(BoundPart)?.colour).toBe("#ff0000");
    expect(screen.odd.name).toBe("odd:xyz");
    expect(getErrors()).toEqual([["nodeName2CompName compKey err: ", "xyz"]]);
  });

  it("stays empty if its node is missing, while a missing component ends the binding of later fields", () => {
    @component("broken_screen")
    class BrokenScreen extends BaseComponent {
      @ncg("top.title:lab") title: Label;
      @ncg("after") after: Node;
      @ncg("empty:lab") empty: Label;
      @ncg("after") never: Node;
      @ccg("close:but") onClose() {}
    }
    const screen = openScreen(BrokenScreen, [
      createNodeData("after"),
      createNodeData("empty:lab"),
      createNodeData("close:but", "Button"),
    ]);
    expect(screen.title).toBeUndefined();
    expect(screen.after.name).toBe("after");
    expect(screen.empty).toBeUndefined();
    expect(screen.never).toBeUndefined();
    expect(screen.find("close:but")?.getComponent<Button>("Button")?.clickEvents).toHaveLength(1);
    expect(getErrors()).toEqual([
      ["parseNode 节点路径解析出错 ：", "top"],
      ["parseNode 节点组件解析出错 ：", "empty"],
    ]);
  });

  it("that depends on a missing field stays empty, while others are bound", () => {
    @component("waiting_screen")
    class WaitingScreen extends BaseComponent {
      @ncg("this.nobody.title") title: Node;
      @ncg("after") after: Node;
    }
    expect(openScreen(WaitingScreen, [createNodeData("after")]).after.name).toBe("after");
    expect(getErrors()).toEqual([["parse： key太多了 or 依赖路径配置错误", "waiting_screen"]]);
  });
});

it("a range in a path stands for several paths", () => {
  const cases: [string, string[]][] = [
    ["star", ["star"]],
    ["star[1-3]", ["star1", "star2", "star3"]],
    ["gem_[1 - 2].icon:spr", ["gem_1.icon:spr", "gem_2.icon:spr"]],
    ["day[08-10]", ["day08", "day09", "day10"]],
    ["toggle[0,4].:lab", ["toggle0.:lab", "toggle4.:lab"]],
  ];
  for (const [path, paths] of cases) expect(expandPath(path)).toEqual(paths);
});

describe("a bound method", () => {
  @component("tapped_parent")
  class TappedParent extends BaseComponent {
    calls: unknown[] = [];
    @ncg({ path: "back", click: true }) btnBack: Node;
    @ncg({ path: "auto:tog", check: true }) auto: Toggle;
    @ccg([
      { node: "tab1", customEventData: 0 },
      { node: "tab2", customEventData: { page: 1 } },
    ])
    onTab(_event: TouchEvent, page: unknown) {
      this.calls.push(page);
    }
    onClickBtnBack() {
      this.calls.push("back");
    }
    onCheckAuto(toggle: Toggle) {
      this.calls.push(toggle.isChecked);
    }
    onClickRootNode() {
      this.calls.push("root");
    }
    onTyped() {
      this.calls.push("typed");
    }
  }

  @component("tapped_child")
  class TappedChild extends TappedParent {
    static nodeConfig: NodeConfig = {
      editEvents: [{ node: "name:edi", handler: "onTyped", key: "editingReturn" }],
      params: { speed: 3 },
    };
    speed = 1;
    @ccg("tab3") onThird() {
      this.calls.push("third");
    }
    @ccg({ node: "tab1", customEventData: 0 }) override onTab(event: TouchEvent, page: unknown) {
      super.onTab(event, page);
    }
  }

  const children = [
    createNodeData("back", "Button"),
    createNodeData("auto:tog", "Toggle"),
    createNodeData("tab1", "Button"),
    createNodeData("tab2", "Button"),
    createNodeData("tab3", "Button"),
    createNodeData("name:edi", "EditBox"),
  ].map((data, index) => ({ ...data, x: index * 50 - 150 }));

  it("is called by its button, toggle or edit box, including those that the parent class binds", () => {
    const screen = openScreen(TappedChild, children, "Button");
    for (const name of ["back", "auto:tog", "tab1", "tab2", "tab3"]) touches.tap(screen.find(name) as Node);
    // A tap also reaches the root, behind the button that has handled it.
    expect(screen.calls.filter((call) => call !== "root")).toEqual(["back", true, 0, { page: 1 }, "third"]);
    expect(screen.calls.filter((call) => call === "root")).toHaveLength(5);
    expect(screen.speed).toBe(3);
    expect(screen.find("name:edi")?.getComponent(EditBox)?.editingReturn).toEqual([
      { target: screen.node, component: "tapped_child", handler: "onTyped", customEventData: undefined },
    ]);
    expect(errors).toEqual([]);
  });

  it("without a handler or a node is reported", () => {
    @component("handlerless")
    class Handlerless extends BaseComponent {
      @ncg({ path: "back", click: { handler: "onNothing" } }) back: Node;
      @ccg("plain") onPlain() {}
    }
    openScreen(Handlerless, [createNodeData("back", "Button"), createNodeData("plain")]);
    expect(getErrors()).toEqual([
      ["parseNode 点击事件配置出错 未找到handler：", "back"],
      ["clickEvents: no button or toggle at", "plain"],
    ]);
  });

  it("accepts two quick taps, and then none for a moment", () => {
    const screen = openScreen(TappedParent, children);
    const button = screen.find("back") as Node;
    const tapAfter = (milliseconds: number) => {
      time.advance(milliseconds);
      game.step(milliseconds / 1000);
      touches.tap(button);
      return screen.calls.length;
    };
    // Taps half a second apart, then 0.2 s apart, then during and after the pause in which taps are ignored.
    expect([500, 500, 200, 100, 250].map(tapAfter)).toEqual([1, 2, 3, 3, 4]);
  });

  it("accepts every tap if the operators configure that", () => {
    SystemInfo.loadConfig({ touchInterval: 0 });
    const screen = openScreen(TappedParent, children);
    SystemInfo.loadConfig({ touchInterval: 1 });
    for (let tap = 0; tap < 4; tap++) touches.tap(screen.find("back") as Node);
    expect(screen.calls).toHaveLength(4);
  });
});

it("values written as data are converted to assets and colors", () => {
  const getRes = vi
    .spyOn(AssetsLoader, "getRes")
    .mockImplementation((path) => (path === "lost" ? undefined : { path }) as never);
  const part = new Node("part").addComponent(BaseComponent);
  part._initParams({
    icon: { res: "images/star.png" },
    cells: [{ res: "resources/prefab/row.prefab" }, { res: "lost" }, 7],
    colour: { __type__: "Color", r: 255, g: 128, b: 0, a: 255 },
    other: { __type__: "Size", width: 1 },
    plain: { width: 1 },
  });
  expect(part).toMatchObject({
    icon: { path: "images/star.png" },
    cells: [{ path: "prefab/row" }, undefined, 7],
    colour: "#ff8000",
    other: undefined,
    plain: { width: 1 },
  });
  expect(getRes.mock.calls[0]).toEqual(["images/star.png", "frame"]);
  expect(getErrors()).toEqual([["getRes error:", "lost"]]);
});
