import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { type Playback, setSpeaker } from "#engine/audio";
import { clock } from "#engine/clock";
import { Component, type ComponentName, component, getComponentName } from "#engine/component";
import { game } from "#engine/game";
import { Node, NodeEvent } from "#engine/node";
import { type ComponentData, copyNode, instantiate, type NodeData, ref } from "#engine/prefab";
import { setErrorHandler } from "#engine/scheduler";
import { type TouchEvent, touches } from "#engine/touch";
import "#engine/widgets/all";
import { Animation, type Clip } from "#engine/widgets/animation";
import { AudioSource } from "#engine/widgets/audio_source";
import { Button } from "#engine/widgets/button";
import { Camera } from "#engine/widgets/camera";
import { EditBox } from "#engine/widgets/edit_box";
import { Label, textStyle } from "#engine/widgets/label";
import { Layout } from "#engine/widgets/layout";
import { Opacity } from "#engine/widgets/opacity";
import { PageView } from "#engine/widgets/page_view";
import { Particles } from "#engine/widgets/particles";
import { ProgressBar } from "#engine/widgets/progress_bar";
import { escapeMarkup, parseMarkup } from "#engine/widgets/rich_markup";
import { RichText } from "#engine/widgets/rich_text";
import { ScrollView } from "#engine/widgets/scroll_view";
import { Slider } from "#engine/widgets/slider";
import { Sprite } from "#engine/widgets/sprite";
import { setTextInput, type TextInputOptions } from "#engine/widgets/text_input";
import { Toggle } from "#engine/widgets/toggle";
import { ToggleContainer } from "#engine/widgets/toggle_container";

let calls: unknown[][] = [];

/** Stands in for a screen, whose methods handle the events of its widgets. */
@component("TestScreen")
class TestScreen extends Component {
  onEvent(event: unknown, data: unknown) {
    calls.push([data, event]);
  }
}

const onEvent = (data: unknown) => ({
  target: ref("^"),
  component: "TestScreen",
  handler: "onEvent",
  customEventData: data,
});
const part = (type: ComponentName, values?: Record<string, unknown>): ComponentData => ({ type, values });

/** Adds nodes to the scene, as a prefab does. */
function addToScene(data: Partial<NodeData>) {
  const root = instantiate({
    name: "root",
    ...data,
    components: [part(getComponentName(TestScreen)), ...(data.components ?? [])],
  });
  game.scene.addChild(root);
  return root;
}

function box(name: string, width: number, height: number, changes: Partial<NodeData> = {}): NodeData {
  return { name, width, height, ...changes };
}

function getComponentAt<T extends Component>(root: Node, type: new () => T, path = ""): T {
  const found = root.find(path)?.getComponent(type);
  if (!found) throw new Error(`no ${type.name} at "${path}"`);
  return found;
}

function run(seconds: number) {
  for (let i = 0; i < Math.round(seconds * 60); i++) game.step(1 / 60);
}

/** Returns the data of all events since the last call. */
const takeCalls = () => calls.splice(0).map(([data]) => data);

/** Returns a function that lists the node's events since its last call, separated by spaces. */
function listen(node: Node, ...events: string[]) {
  const received: string[] = [];
  for (const event of events) node.on(event, () => received.push(event));
  return () => received.splice(0).join(" ");
}

let previousErrorHandler: ReturnType<typeof setErrorHandler>;
const errors: unknown[] = [];

beforeEach(() => {
  previousErrorHandler = setErrorHandler((error) => errors.push(error));
  game.runScene(new Node("scene"));
  calls = [];
});

afterEach(() => {
  setErrorHandler(previousErrorHandler);
  vi.restoreAllMocks();
  expect(errors.splice(0)).toEqual([]);
});

describe("a button", () => {
  it("acts on release, moves while it is pressed, and always returns to its position", () => {
    const root = addToScene({
      ...box("key", 100, 100, { y: 10 }),
      components: [part("Button", { pressDrop: 5, pressScale: 0.9, clickEvents: [onEvent("click")] })],
    });
    const click = getComponentAt(root, Button);
    for (let i = 0; i < 3; i++) {
      touches.start(1, 0, 0);
      run(0.1);
      expect(takeCalls()).toEqual([]);
      expect(root.y).toBe(5);
      expect(root.scale).toBe(0.9);
      touches.end(1, 0, 0);
      expect(takeCalls()).toEqual(["click"]);
      run(0.2);
    }
    expect(root.y).toBe(10);
    expect(root.scale).toBe(1);
    touches.start(1, 0, 0);
    touches.end(1, 0, 100);
    click.interactable = false;
    touches.tap(root);
    expect(takeCalls()).toEqual([]);
  });

  it("that is disabled while pressed returns without an action, and works again once it is enabled", () => {
    const root = addToScene({
      ...box("key", 100, 100),
      components: [part("Button", { pressDrop: 5, pressScale: 0.9, clickEvents: [onEvent("click")] })],
    });
    const button = getComponentAt(root, Button);
    touches.start(1, 0, 0);
    run(0.1);
    button.interactable = false;
    touches.end(1, 0, 0);
    run(0.5);
    expect(takeCalls()).toEqual([]);
    expect(root.x).toEqual(expect.closeTo(0));
    expect(root.y).toBe(0);
    expect(root.scale).toBe(1);
    button.interactable = true;
    touches.start(1, 0, 0);
    run(0.1);
    expect(root.scale).toBe(0.9);
    touches.end(1, 0, 0);
    expect(takeCalls()).toEqual(["click"]);
  });

  it.each([
    { what: "immediately", taps: [0.1], heard: 0 },
    { what: "repeatedly", taps: [0.15, 0.3, 0.45, 0.6], heard: 1 },
    { what: "after a moment", taps: [0.5], heard: 1 },
    { what: "right after the long frame that shows it", frame: 0.9, taps: [1], heard: 0 },
    { what: "immediately, but handled after a long frame", taps: [0.1, 0.3], late: 1, heard: 0 },
    { what: "elsewhere", taps: [0.1], x: 100, heard: 1 },
    { what: "where a list was moved", taps: [0.1], moved: true, heard: 1 },
  ])(
    "that costs something, tapped $what after the button on top of it was hidden, counts $heard taps",
    ({ taps, frame = 0, late = 0, x = 0, moved, heard }) => {
      let now = 0;
      vi.spyOn(clock, "steady").mockImplementation(() => now);
      const createButtonValues = (name: string) => ({ clickEvents: [onEvent(name)], pays: name === "buy" });
      const root = addToScene({
        children: ["buy", "ok"].map((name) =>
          box(name, 300, 100, { components: [part("Button", createButtonValues(name))] }),
        ),
      });
      const over = root.children[1];
      now = 10_000;
      touches.start(1, 0, 0);
      if (moved) over.once(NodeEvent.touchMove, ({ touch }: TouchEvent) => touch.claim(root));
      touches.move(1, 0, 0);
      touches.end(1, 0, 0);
      over.active = false;
      now += frame * 1000;
      game.step(0);
      calls = [];
      for (const tap of taps) {
        now = 10_000 + Math.max(tap, late) * 1000;
        touches.start(1, x, 0, 10_000 + tap * 1000);
        touches.end(1, x, 0);
      }
      expect(takeCalls()).toHaveLength(heard);
      // Later, the player can tap as fast as they like.
      now += 1100;
      for (let i = 0; i < 3; i++) touches.tap(root.children[0]);
      expect(takeCalls()).toHaveLength(3);
    },
  );

  it("that costs something accepts a tap shortly after one that missed it", () => {
    const now = vi.spyOn(clock, "steady").mockReturnValue(0);
    const createButtonValues = (name: string) => ({ clickEvents: [onEvent(name)], pays: name === "buy" });
    addToScene({
      children: [
        box("page", 600, 600, { components: [part("Button", createButtonValues("page"))] }),
        box("buy", 300, 100, { components: [part("Button", createButtonValues("buy"))] }),
      ],
    });
    now.mockReturnValue(10_000);
    for (const y of [70, 40]) {
      touches.start(1, 0, y);
      touches.end(1, 0, y);
    }
    expect(takeCalls()).toEqual(["page", "buy"]);
  });

  it("that is no longer free ignores taps that were meant for the free button", () => {
    let now = 10_000;
    vi.spyOn(clock, "steady").mockImplementation(() => now);
    const root = addToScene({
      ...box("buy", 300, 100),
      components: [part("Button", { clickEvents: [onEvent("buy")] })],
    });
    const tap = (pause: number) => {
      now += pause;
      touches.tap(root);
      return takeCalls().length;
    };
    expect(tap(0)).toBe(1);
    touches.start(1, 0, 0);
    getComponentAt(root, Button).pays = true;
    touches.end(1, 0, 0);
    expect(tap(400)).toBe(0);
    expect(tap(200)).toBe(0);
    expect(tap(1100)).toBe(1);
    expect(tap(100)).toBe(1);
  });
});

describe("a toggle", () => {
  const toggle = (name: string, values = {}): NodeData => ({
    ...box(name, 50, 50, { x: Number(name) * 60 }),
    components: [part("Toggle", { mark: ref("mark"), checkEvents: [onEvent(name)], ...values })],
    children: [{ name: "mark" }],
  });

  it("changes when tapped, shows its mark and notifies listeners, unless it is set quietly", () => {
    const root = addToScene({ children: [toggle("1")] });
    const firstToggle = getComponentAt(root, Toggle, "1");
    const checkMark = firstToggle.node.children[0];
    firstToggle.clickEvents.push({ ...firstToggle.checkEvents[0], customEventData: "click" });
    expect(checkMark.active).toBe(false);
    touches.tap(firstToggle.node);
    expect(takeCalls()).toEqual(["1", "click"]);
    expect(firstToggle.isChecked).toBe(true);
    expect(checkMark.active).toBe(true);
    firstToggle.setQuietly(false);
    expect(takeCalls()).toEqual([]);
    expect(checkMark.active).toBe(false);
    firstToggle.interactable = false;
    touches.tap(firstToggle.node);
    expect(firstToggle.isChecked).toBe(false);
  });

  it("in a container is unchecked when another is checked, and one always stays checked", () => {
    const root = addToScene({
      components: [part("ToggleContainer")],
      children: [toggle("0"), toggle("1", { isChecked: true }), toggle("2")],
    });
    const container = getComponentAt(root, ToggleContainer);
    expect(container.index).toBe(1);
    expect(takeCalls()).toEqual([]);
    touches.tap(root.children[2]);
    expect(container.index).toBe(2);
    expect(takeCalls()).toEqual(["1", "2"]);
    touches.tap(root.children[2]);
    container.index = -1;
    expect(container.index).toBe(2);
    expect(takeCalls()).toEqual([]);
    root.addChild(copyNode(root.children[2]));
    expect(container.toggles.map((each) => each.isChecked)).toEqual([false, false, true, false]);
    root.children[2].destroy();
    expect(container.index).toBe(0);
    container.allowNone = true;
    touches.tap(root.children[0]);
    expect(container.index).toBe(-1);
  });
});

describe("a progress bar", () => {
  it.each([
    ["shortens its bar towards the anchored end", {}, 0, [100, 1, 50]],
    ["shortens a bar that is anchored at its far end", {}, 1, [100, 1, -100]],
    ["fills an image in filled mode", { mode: "filled" }, 0, [400, 0.25, 50]],
  ])("%s", (_, look, anchorX, expected) => {
    const root = addToScene({
      components: [part("ProgressBar", { bar: ref("bar", "Sprite"), head: ref("head") })],
      children: [
        {
          ...box("bar", 400, 20, { x: -50 * (anchorX ? 0 : 1), anchorX }),
          components: [part("Sprite", look)],
        },
        { name: "head" },
      ],
    });
    getComponentAt(root, ProgressBar).progress = 0.25;
    const [bar, head] = root.children;
    expect([bar.width, getComponentAt(root, Sprite, "bar").fillRange, head.x]).toEqual(expected);
  });

  it("limits its progress to values from 0 to 1", () => {
    const bar = getComponentAt(addToScene({ components: [part("ProgressBar")] }), ProgressBar);
    const shares = [2, -1, Number.NaN].map((value) => {
      bar.progress = value;
      return bar.progress;
    });
    expect(shares).toEqual([1, 0, 0]);
  });
});

it("a slider follows the touch, and keeps it from a surrounding list", () => {
  const root = addToScene({
    ...box("list", 300, 300),
    components: [part("ScrollView", { content: ref("content"), horizontal: true })],
    children: [
      box("content", 900, 900, {
        anchorX: 0,
        anchorY: 1,
        children: [
          {
            ...box("slider", 200, 40, { x: 150, y: -150 }),
            components: [part("Slider", { handle: ref("handle"), slideEvents: [onEvent("slide")] })],
            children: [{ name: "handle" }],
          },
        ],
      }),
    ],
  });
  const slider = getComponentAt(root, Slider, "content.slider");
  const events = listen(slider.node, "slide-ended");
  touches.start(1, -50, 0);
  touches.move(1, 50, 0);
  touches.move(1, 500, 0);
  expect(slider.progress).toBe(1);
  expect(slider.handle?.x).toBe(100);
  touches.end(1, 500, 0);
  expect(takeCalls().length).toBe(3);
  expect(events()).toBe("slide-ended");
  expect(getComponentAt(root, ScrollView).getScrollOffset()).toEqual({ x: 0, y: 0 });
});

describe("a scroll view", () => {
  const createList = (values: Record<string, unknown> = {}, length = 2000, inside: NodeData[] = []) =>
    addToScene({
      ...box("list", 400, 600),
      components: [part("ScrollView", { content: ref("view.content"), ...values })],
      children: [
        {
          ...box("view", 400, 600),
          children: [box("content", 400, length, { children: inside })],
        },
      ],
    });
  const key = (): NodeData => ({
    ...box("key", 100, 100),
    components: [part("Button", { clickEvents: [onEvent("click")] })],
  });
  const swipe = (distance: number, frames: number) => {
    touches.start(1, 0, 0);
    for (let i = 1; i <= frames; i++) {
      touches.move(1, 0, (distance * i) / frames);
      run(1 / 60);
    }
    touches.end(1, 0, distance);
  };
  const events = ["scroll-began", "scrolling", "scroll-ended", "bounce-top", "bounce-bottom"];

  it("starts at its beginning, and follows a touch once it has moved a little", () => {
    const view = getComponentAt(createList(), ScrollView);
    expect(view.getScrollOffset()).toEqual({ x: 0, y: 0 });
    expect(view.getMaxScrollOffset()).toEqual({ x: 0, y: 1400 });
    touches.start(1, 0, 0);
    touches.move(1, 0, 7);
    expect(view.isScrolling).toBe(false);
    touches.move(1, 0, 58);
    touches.move(1, 30, 108);
    expect(view.getScrollOffset()).toEqual({ x: 0, y: 100 });
  });

  it("takes a touch from the button below it only when it scrolls", () => {
    const root = createList({}, 2000, [key()]);
    const view = getComponentAt(root, ScrollView);
    view.scrollToFraction({ y: 0.5 });
    touches.tap(root.find("view.content.key") as Node);
    expect(takeCalls()).toEqual(["click"]);
    swipe(40, 3);
    run(2);
    expect(takeCalls()).toEqual([]);
    expect(view.isScrolling).toBe(false);
    expect(view.getScrollOffset().y).toBeGreaterThan(732);
  });

  it("keeps scrolling after a swipe, and is stopped by a touch that presses no button", () => {
    const root = createList({}, 9000, [{ ...key(), height: 9000 }]);
    const view = getComponentAt(root, ScrollView);
    const received = listen(root, ...events);
    swipe(200, 4);
    run(0.1);
    const soon = view.getScrollOffset().y;
    expect(soon).toBeGreaterThan(250);
    expect(received()).toMatch(/^scroll-began( scrolling)+$/);
    touches.tap(root);
    run(0.1);
    expect(view.getScrollOffset().y).toEqual(soon);
    expect(received()).toBe("scroll-ended");
    expect(takeCalls()).toEqual([]);
  });

  it("can be pulled beyond its end, and returns", () => {
    const root = createList();
    const view = getComponentAt(root, ScrollView);
    const events = listen(root, "bounce-top", "bounce-bottom", "scroll-ended");
    swipe(-108, 3);
    const { y } = view.getScrollOffset();
    expect(y).toBeLessThan(-40);
    expect(y).toBeGreaterThan(-100);
    run(0.5);
    expect(view.getScrollOffset().y).toBe(0);
    expect(events()).toBe("bounce-top scroll-ended");
    view.elastic = false;
    swipe(-108, 3);
    expect(view.getScrollOffset().y).toBe(0);
    view.elastic = true;
    view.scrollToOffset({ y: 1380 });
    swipe(300, 4);
    game.step(1);
    run(0.5);
    expect(view.getScrollOffset().y).toBe(1400);
    expect(events()).toBe("scroll-ended bounce-bottom scroll-ended");
  });

  it("scrolls to an offset immediately or over time, and stops on request", () => {
    const root = createList({ horizontal: true, vertical: true });
    const view = getComponentAt(root, ScrollView);
    root.find("view.content")?.setSize(1000, 2000);
    const events = listen(root, "scroll-began", "scroll-ended");
    view.scrollToOffset({ x: 50, y: 5000 });
    expect(view.getScrollOffset()).toEqual({ x: 50, y: 1400 });
    expect(events()).toBe("");
    view.scrollToTop(0.2);
    run(0.1);
    expect(view.getScrollOffset().y).toBeLessThan(1400);
    run(0.1);
    expect(view.getScrollOffset()).toEqual({ x: 50, y: 0 });
    expect(events()).toBe("scroll-began scroll-ended");
    view.scrollToRight();
    view.scrollToBottom(1);
    run(0.2);
    view.stop();
    const { x, y } = view.getScrollOffset();
    run(1);
    expect(view.getScrollOffset()).toEqual({ x, y });
    expect(x).toBe(600);
    expect(y > 0 && y < 1400).toBe(true);
    expect(events()).toBe("scroll-began scroll-ended");
  });

  it("includes rows that were added in the same frame, and keeps its offset while content grows", () => {
    const root = createList({}, 100, []);
    const content = root.find("view.content") as Node;
    const view = getComponentAt(root, ScrollView);
    content.addComponent(Layout, { type: "column", fits: true });
    for (let i = 0; i < 10; i++) content.addChild(instantiate(box(`${i}`, 400, 100)));
    view.scrollToBottom();
    expect(view.getScrollOffset().y).toBe(400);
    for (let i = 0; i < 10; i++) content.addChild(instantiate(box(`${i}`, 400, 100)));
    run(0.1);
    expect(view.getScrollOffset().y).toBe(400);
    expect(view.getMaxScrollOffset().y).toBe(1400);
    content.destroyAllChildren();
    run(0.1);
    expect(view.getScrollOffset().y).toBe(0);
  });

  it.each([
    {
      what: "a trackpad moves a map both ways",
      vertical: true,
      delta: [40, -60],
      expected: { x: 40, y: 60 },
    },
    {
      what: "a wheel moves a horizontal list",
      vertical: false,
      delta: [2, -60],
      expected: { x: 60, y: 0 },
    },
  ])("$what", ({ vertical, delta: [across, up], expected }) => {
    const root = createList({ horizontal: true, vertical });
    root.find("view.content")?.setSize(1000, vertical ? 2000 : 600);
    touches.wheel(0, 0, across, up);
    run(0.2);
    expect(getComponentAt(root, ScrollView).getScrollOffset()).toEqual(expected);
  });

  it("ignores touches and the wheel while it is locked", () => {
    const view = getComponentAt(createList({ locked: true }), ScrollView);
    swipe(100, 3);
    touches.wheel(0, 0, 0, -100);
    run(0.2);
    expect(view.getScrollOffset().y).toBe(0);
    view.locked = false;
    touches.wheel(0, 0, 0, -100);
    touches.wheel(0, 0, 0, -100);
    run(0.2);
    expect(view.getScrollOffset().y).toBe(200);
  });

  it("leaves the other direction to a surrounding list", () => {
    const inner: NodeData = {
      ...box("inner", 400, 600),
      components: [part("ScrollView", { content: ref("row"), horizontal: true, vertical: false })],
      children: [box("row", 1200, 600)],
    };
    const root = createList({}, 2000, [{ ...inner, y: 700 }]);
    const outside = getComponentAt(root, ScrollView);
    const inside = getComponentAt(root, ScrollView, "view.content.inner");
    swipe(50, 3);
    run(2);
    expect(outside.getScrollOffset().y).toBeGreaterThan(40);
    expect(inside.getScrollOffset().x).toBe(0);
    outside.scrollToTop();
    touches.wheel(0, 0, 0, -60);
    run(0.2);
    expect(outside.getScrollOffset().y).toBe(60);
    expect(inside.getScrollOffset().x).toBe(0);
    outside.scrollToTop();
    touches.start(1, 0, 0);
    touches.move(1, -58, 20);
    touches.move(1, -58, 90);
    expect(outside.getScrollOffset().y).toBe(0);
    expect(inside.getScrollOffset().x).toBe(50);
  });
});

describe("a page view", () => {
  const createPager = () => {
    const root = addToScene({
      ...box("pager", 400, 600),
      components: [part("PageView", { content: ref("content") })],
      children: [{ name: "content" }],
    });
    const view = getComponentAt(root, PageView);
    for (let i = 0; i < 4; i++) view.addPage(instantiate(box(`${i}`, 100, 100)));
    const events: number[] = [];
    root.on("page-turning", () => events.push(view.index));
    return { view, events, getPageX: () => Math.round(view.pages[view.index].worldPosition.x) };
  };
  const swipe = (distance: number) => {
    touches.start(1, 0, 0);
    for (let i = 1; i <= 4; i++) {
      touches.move(1, (distance * i) / 4, 0);
      run(1 / 60);
    }
    touches.end(1, distance, 0);
    run(0.5);
  };

  it("turns to a page by swipe and by code, and reports it after the call", () => {
    const { view, events, getPageX } = createPager();
    expect(view.index).toBe(0);
    expect(getPageX()).toBe(0);
    view.scrollToIndex(2);
    expect(events).toEqual([]);
    run(0.5);
    expect(events).toEqual([2]);
    expect(getPageX()).toBe(0);
    swipe(100);
    expect(events).toEqual([2, 1]);
    expect(getPageX()).toBe(0);
    swipe(-9);
    view.scrollToIndex(1);
    touches.wheel(0, 0, 0, -100);
    run(0.5);
    expect(events).toEqual([2, 1]);
    expect(getPageX()).toBe(0);
  });

  it("keeps showing its page while others are removed", () => {
    const { view, getPageX } = createPager();
    view.scrollToIndex(2, 0);
    const page = view.pages[2];
    view.removePage(view.pages[0]);
    expect(view.index).toBe(1);
    expect(view.pages[1]).toEqual(page);
    expect(getPageX()).toBe(0);
    view.removePage(page);
    expect(view.index).toBe(1);
    expect(view.pages.length).toBe(2);
    expect(getPageX()).toBe(0);
  });
});

describe("a layout", () => {
  const layOut = (values: Record<string, unknown>, sizes: [number, number][], width = 300, height = 200) => {
    const root = addToScene({
      ...box("layout", width, height),
      components: [part("Layout", values)],
      children: sizes.map(([w, h], i) => box(`${i}`, w, h)),
    });
    game.step(0);
    return { root, at: root.children.map((child) => [child.x, child.y]) };
  };

  it.each([
    [
      "a row",
      { spacing: 10 },
      [
        [-30, 0],
        [30, 0],
      ],
    ],
    [
      "a row from the left, at the top",
      { alignX: "left", alignY: "top", padding: [5, 7, 0, 0] },
      [
        [-120, 68],
        [-70, 68],
      ],
    ],
    [
      "a row that begins at the right",
      { corner: "top-right", spacing: 10 },
      [
        [30, 0],
        [-30, 0],
      ],
    ],
    [
      "a column",
      { type: "column", spacing: 20 },
      [
        [0, 35],
        [0, -35],
      ],
    ],
    [
      "a column from below",
      { type: "column", corner: "bottom-left", alignY: "bottom", alignX: "left" },
      [
        [-125, -75],
        [-125, -25],
      ],
    ],
  ])("arranges %s", (_, values, expected) => {
    expect(
      layOut(values, [
        [50, 50],
        [50, 50],
      ]).at,
    ).toEqual(expected);
  });

  it("that shrinks is scaled down while its row is too long", () => {
    const { root, at } = layOut({ spacing: 10, shrinks: true, alignX: "left" }, [
      [190, 50],
      [200, 50],
    ]);
    expect(root.scale).toBe(0.75);
    expect(at[0][0]).toBe(-105);
    root.children[1].active = false;
    game.step(0);
    expect(root.scale).toBe(1);
  });

  it("wraps its rows, and uses cells of one size in a grid", () => {
    const sizes: [number, number][] = [
      [100, 50],
      [100, 30],
      [80, 50],
      [100, 50],
    ];
    const wrapped = layOut({ wraps: true, alignX: "left", alignY: "top", fits: true }, sizes);
    expect(wrapped.root.height).toBe(100);
    expect(wrapped.at).toEqual([
      [-100, 25],
      [0, 35],
      [90, 25],
      [-100, -25],
    ]);
    const grid = layOut({ type: "grid", columns: 3, spacing: [0, 10], fits: true }, sizes);
    expect(grid.root.height).toBe(110);
    expect(grid.at).toEqual([
      [-100, 30],
      [0, 30],
      [100, 30],
      [-100, -30],
    ]);
  });

  it("updates once at the end of a frame with changes, and not at all in others", () => {
    const { root } = layOut({ fits: true }, [
      [50, 50],
      [70, 50],
    ]);
    const update = vi.spyOn(Layout.prototype, "updateLayout");
    run(0.1);
    expect(update).not.toHaveBeenCalled();
    root.children[1].active = false;
    root.children[0].width = 60;
    root.addChild(instantiate(box("new", 10, 10))).siblingIndex = 0;
    expect(root.width).toBe(120);
    game.step(0);
    expect(update).toHaveBeenCalledTimes(1);
    expect(root.width).toBe(70);
    expect(root.children[0].x).toBe(-30);
  });

  it("updates inner layouts first, including texts that were set while hidden", () => {
    const root = addToScene({
      components: [part("Layout", { type: "column", fits: true })],
      children: [
        {
          name: "row",
          components: [part("Layout", { fits: true })],
          children: [{ name: "text", components: [part("Label")] }],
        },
        box("below", 10, 10),
      ],
    });
    root.active = false;
    getComponentAt(root, Label, "row.text").text = "Long enough";
    root.active = true;
    getComponentAt(root, Layout).updateLayout();
    expect(root.find("row")?.width).toBe(root.find("row.text")?.width);
    expect(root.find("row")?.width).toBeGreaterThan(100);
  });
});

describe("a text that shrinks", () => {
  const createShrunkLabel = (text: string, width: number, height: number, overhangs: boolean) => {
    const style = textStyle({ size: 28, weight: 700 });
    const values = { style, overflow: "shrink", overhangs, text };
    return getComponentAt(
      addToScene(box("text", width, height, { components: [part("Label", values)] })),
      Label,
    );
  };

  it.each([
    ["keeps its size where it fits", "Skills", 200, 40, 28, 1],
    ["takes a second line before its letters get hard to read", "Heroes of the meadow", 170, 60, 20, 2],
    ["overhangs a little instead of shrinking", "Habilidades", 112, 38, 20, 1],
    ["shrinks if nothing else helps, without splitting words", "Habilidades", 60, 80, 9, 1],
    ["splits a word that is too long for any size", "W".repeat(60), 100, 100, 9, 2],
  ])("and may overhang %s", (_name, text, width, height, smallest, lines) => {
    const label = createShrunkLabel(text, width, height, true);
    expect(28 * label.fitScale).toBeGreaterThanOrEqual(smallest);
    expect(Math.min(2, label.lines.length)).toBe(lines);
  });

  it("stays within its box if it may not overhang", () => {
    const label = createShrunkLabel("Habilidades", 112, 38, false);
    expect(label.lines.map(({ text }) => text)).toEqual(["Habilidades"]);
    expect(label.lines[0].width).toBeLessThanOrEqual(112.5);
  });

  it("never splits a character that consists of several code points", () => {
    const family = "\u{1f468}\u200d\u{1f469}\u200d\u{1f467}";
    const label = createShrunkLabel(family.repeat(3), 60, 80, false);
    expect(label.lines.map(({ text }) => text)).toEqual([family.repeat(3)]);
    expect(28 * label.fitScale).toBeGreaterThan(18);
  });

  it.each([
    ["1 Day 9 h", "1 Day", "9 h"],
    ["1天9小时", "1天", "9小时"],
  ])("keeps the numbers of %s next to their units", (text, ...lines) => {
    expect(createShrunkLabel(text, 100, 80, false).lines.map((line) => line.text)).toEqual(lines);
  });
});

describe("an alignment", () => {
  const createAligned = (values: Record<string, unknown>, changes: Partial<NodeData> = {}) => {
    const root = addToScene({
      ...box("room", 400, 200, { anchorX: 0 }),
      children: [{ ...box("it", 50, 20, changes), components: [part("Align", values)] }],
    });
    return { root, it: root.children[0] };
  };

  it.each([
    ["left and top", { left: 10, top: 5 }, [35, 85, 50, 20]],
    ["right and bottom, as shares", { right: "10%", bottom: "50%" }, [335, 10, 50, 20]],
    ["the middle", { centerX: 30, centerY: -5 }, [230, -5, 50, 20]],
    ["two opposite edges", { left: 20, right: 80, top: 0, bottom: "25%" }, [170, 25, 300, 150]],
  ])("follows %s", (_, values, expected) => {
    const { it } = createAligned(values);
    expect([it.x, it.y, it.width, it.height]).toEqual(expected);
  });

  it("follows the size of its parent, even of a new one, and its own", () => {
    const { root, it } = createAligned({ right: 0 });
    root.width = 500;
    expect(it.x).toBe(475);
    it.width = 100;
    expect(it.x).toBe(450);
    const other = addToScene({ ...box("other", 1000, 10) });
    other.addChild(it);
    game.step(0);
    expect(it.x).toBe(450);
    other.width = 800;
    root.width = 1;
    expect(it.x).toBe(350);
  });

  it("on a canvas follows the visible area", () => {
    const canvas = addToScene({
      components: [part("Canvas")],
      children: [
        { ...box("bar", 0, 20), components: [part("Align", { screen: true, left: 0, right: 0, top: 0 })] },
        { ...box("back", 100, 200), components: [part("Align", { cover: true })] },
      ],
    });
    game.resize(720, 1600);
    expect(canvas.width).toBe(720);
    expect(canvas.height).toBe(1600);
    expect(canvas.children[0].width).toBe(720);
    expect(canvas.children[0].y).toBe(790);
    expect([canvas.children[1].width, canvas.children[1].height].map(Math.round)).toEqual([800, 1600]);
    game.resize(720, 1280);
    expect(canvas.height).toBe(1280);
  });
});

describe("an edit box", () => {
  const createEditBox = (values: Record<string, unknown> = {}) => {
    const lists = ["editingDidBegan", "textChanged", "editingDidEnded", "editingReturn"];
    const root = addToScene({
      ...box("edit", 300, 60),
      components: [
        part("EditBox", {
          label: ref("text", "Label"),
          hintLabel: ref("hint", "Label"),
          hint: "Your name",
          ...Object.fromEntries(lists.map((list) => [list, [onEvent(list)]])),
          ...values,
        }),
      ],
      children: [
        { name: "text", components: [part("Label")] },
        { name: "hint", components: [part("Label")] },
      ],
    });
    let field: TextInputOptions | undefined;
    const written: string[] = [];
    setTextInput({
      open(options) {
        field = options;
        return { write: (text) => written.push(text), close: () => (field = undefined) };
      },
    });
    const edit = getComponentAt(root, EditBox);
    const text = getComponentAt(root, Label, "text");
    const hint = getComponentAt(root, Label, "hint");
    const getShownTexts = () => [text, hint].map((label) => (label.enabled ? label.text : ""));
    return { edit, getShownTexts, written, getField: () => field as TextInputOptions };
  };
  afterEach(() => setTextInput());

  it("opens a real text field when tapped, and takes over what is typed there", () => {
    const { edit, getShownTexts, getField, written } = createEditBox({ maxLength: 5 });
    expect(getShownTexts()).toEqual(["", "Your name"]);
    touches.tap(edit.node);
    expect(getField().hint).toBe("Your name");
    expect(getField().box.width).toBe(300);
    expect(getShownTexts()).toEqual(["", ""]);
    expect(getField().onChange("Gloop 😀")).toBe("Gloop");
    expect(getField().onChange("Gloop!")).toBe("Gloop");
    getField().onReturn();
    edit.text = "Dollop";
    getField().onClose();
    getField().onClose();
    expect(takeCalls()).toEqual(["editingDidBegan", "textChanged", "editingReturn", "editingDidEnded"]);
    expect(edit.text).toBe("Dollo");
    expect(written).toEqual(["Dollo"]);
    expect(getShownTexts()).toEqual(["Dollo", ""]);
  });

  it.each([
    ["number", "12a.5\n", "12.5", "12.5"],
    ["password", "no\nsecret", "no secret", "•••••••••"],
    ["multiline", "two\nlines", "two\nlines", "two\nlines"],
  ])("of the kind %s accepts and shows suitable text", (kind, typed, text, seen) => {
    const { edit, getShownTexts } = createEditBox({ kind });
    edit.text = typed;
    expect(edit.text).toEqual(text);
    expect(getShownTexts()[0]).toEqual(seen);
  });

  it("keeps the typed text when it is hidden during editing", () => {
    const { edit, getField } = createEditBox();
    edit.focus();
    getField().onChange("half");
    edit.node.active = false;
    expect(getField()).toBeUndefined();
    expect(edit.text).toBe("half");
    expect(edit.isEditing).toBe(false);
    expect(takeCalls().at(-1)).toBe("editingDidEnded");
  });
});

describe("an animation", () => {
  const slide: Clip = {
    name: "slide",
    seconds: 1,
    tracks: [
      {
        property: "x",
        keys: [
          [0, 0],
          [1, 100],
        ],
      },
      {
        path: "star",
        property: "active",
        keys: [
          [0, false],
          [0.5, true],
        ],
      },
    ],
    events: [
      { at: 1, name: "end" },
      { at: 0.5, name: "middle" },
    ],
  };
  const play = (clip: Partial<Clip> = {}, values = {}) => {
    const root = addToScene({
      components: [
        part("Animation", {
          clips: [
            { ...slide, ...clip },
            { name: "still", seconds: 0, tracks: [] },
          ],
          ...values,
        }),
      ],
      children: [{ name: "star" }],
    });
    const events: string[] = [];
    for (const event of ["clip-event", "finished"])
      root.on(event, (name) => events.push(`${name}@${Math.round(root.x)}`));
    return { root, events, animation: getComponentAt(root, Animation) };
  };

  it("plays the first clip or a named one, and reports its events and its end", () => {
    const { root, events, animation } = play();
    expect(animation.play("unknown")).toBe(false);
    expect(animation.play("still")).toBe(true);
    run(0.1);
    expect(events.splice(0)).toEqual(["still@0"]);
    expect(animation.play()).toBe(true);
    run(0.25);
    expect(root.x).toEqual(expect.closeTo(25));
    expect(root.children[0].active).toBe(false);
    animation.speed = 2;
    run(0.5);
    expect(events).toEqual(["middle@50", "end@100", "slide@100"]);
    expect(root.x).toBe(100);
    expect(animation.isPlaying).toBe(false);
    animation.rewind();
    expect(root.x).toBe(0);
  });

  it("stops exactly where a handler pauses it, and continues from there", () => {
    const { root, events, animation } = play({}, { playOnLoad: true, speed: 5 });
    root.once("clip-event", () => animation.pause());
    run(0.5);
    expect(root.x).toBe(50);
    animation.resume();
    run(0.5);
    expect(events).toEqual(["middle@50", "end@100", "slide@100"]);
  });

  it.each([
    ["loop", [25, 75, 25]],
    ["pingpong", [25, 75, 75]],
    ["reverse", [75, 25, 0]],
  ] as const)("supports the wrap mode %s", (wrap, expected) => {
    const { root, animation, events } = play({ wrap });
    animation.play();
    const positions = [0.25, 0.5, 0.5].map((seconds) => {
      game.step(seconds);
      return Math.round(root.x);
    });
    expect(positions).toEqual(expected);
    game.step(10);
    expect(events.filter((event) => event.startsWith("middle"))).toHaveLength(wrap === "reverse" ? 1 : 11);
  });
});

describe("particles", () => {
  it("fly in an arc, fade, and end by themselves", () => {
    const sparks = getComponentAt(
      addToScene({
        components: [
          part("Particles", { angle: 90, spread: 0, speed: 300, gravity: 600, life: 1, count: 3, size: 20 }),
        ],
      }),
      Particles,
    );
    const events = listen(sparks.node, "particles-ended");
    sparks.burst(10, 0);
    run(0.5);
    expect(sparks.liveParticles).toHaveLength(3);
    expect(sparks.liveParticles[0]).toMatchObject({
      x: expect.closeTo(10),
      y: expect.closeTo(75),
      size: 20,
      opacity: 1,
    });
    run(0.3);
    expect(sparks.liveParticles[0].opacity).toBeCloseTo(0.5);
    run(0.3);
    run(1);
    expect(sparks.liveParticles.length).toBe(0);
    expect(events()).toBe("particles-ended");
  });

  it("stream until they are stopped", () => {
    const sparks = getComponentAt(
      addToScene({ components: [part("Particles", { rate: 30, life: 0.5, streaming: true })] }),
      Particles,
    );
    run(2);
    expect(sparks.liveParticles.length).toBeGreaterThan(12);
    expect(sparks.liveParticles.length).toBeLessThan(18);
    sparks.stop();
    run(0.6);
    expect(sparks.liveParticles).toHaveLength(0);
  });
});

describe("a rich text", () => {
  const createRichText = (text: string, values = {}) => {
    const root = addToScene({ components: [part("RichText", { text, ...values })] });
    const getParts = () =>
      root.children[0].children
        .filter((child) => child.active)
        .flatMap((child) => child.getComponent(Label) ?? child.getComponent(Sprite) ?? []);
    const getTexts = () => getParts().map((each) => (each instanceof Label ? each.text : each.frame?.path));
    return { root, text: getComponentAt(root, RichText), getParts, getTexts };
  };

  it("gives each piece its style", () => {
    const { getParts, getTexts } = createRichText(
      "<outline color=black width=3><color=#FFDE26>12%</color> <size=40><b>more</b></size></outline> now",
    );
    expect(getTexts()).toEqual(["12%", "more", " now"]);
    const [first, second] = getParts() as Label[];
    expect(first.style).toMatchObject({ color: "#ffde26", outline: "#000000", outlineWidth: 3, size: 26 });
    expect(second.style).toMatchObject({ size: 40, weight: 700, outline: "#000000" });
  });

  it.each([
    ["a < b and c > d", ["a < b and c > d"]],
    ["<color=fog>x</color>", ["<color=fog>x</color>"]],
    ["<size=>1</size> </b> <", ["<size=>1</size> </b> <"]],
    [escapeMarkup("<b>&lt;</b>"), ["<b>&lt;</b>"]],
    ["<b>open", ["open"]],
    ["<b>a<color=#112233>b</b>c</color>d", ["a", "b", "c", "d"]],
  ])("shows invalid markup as text: %s", (markup, expected) => {
    expect(parseMarkup(markup).map((piece) => piece.text)).toEqual(expected);
  });

  it("breaks lines between words and wide characters, but not where only the style changes", () => {
    const getLines = (text: string) => createRichText(text, { maxWidth: 100 }).getTexts();
    expect(getLines("Hello wo<color=#112233>rld</color>!")).toEqual(["Hello", "wo", "rld", "!"]);
    expect(getLines("one<br/>two\nthree")).toEqual(["one", "two", "three"]);
    expect(getLines("一二三四五")).toEqual(["一二三", "四五"]);
    // A full stop stays with its sentence, and an opening bracket with the text after it.
    expect(getLines("一二三<color=#112233>。</color>四五")).toEqual(["一二", "三", "。", "四", "五"]);
    expect(getLines("一二「三」四")).toEqual(["一二", "「三」", "四"]);
    expect(getLines("Wwwwwwwwwwwww").length).toBeGreaterThan(2);
  });

  it("takes the size of its text, reports it, and reuses its nodes", () => {
    const { root, text, getParts, getTexts } = createRichText("one\n<img=images/a width=30 height=60/>two");
    expect(root.height).toBeCloseTo(26 * 1.25 + 60);
    const before = [...root.children[0].children];
    const events = listen(root, NodeEvent.size);
    text.text = "three <b>four</b>";
    expect(events()).toEqual(NodeEvent.size);
    expect(getTexts()).toEqual(["three ", "four"]);
    const last = getParts()[1].node;
    expect(root.width).toBeCloseTo(last.x + last.width - root.box.x);
    expect(root.children[0].children).toEqual(before);
    const copy = copyNode(root);
    game.scene.addChild(copy);
    expect(copy.children).toHaveLength(1);
    expect(copy.children[0].children.map((child) => child.getComponent(Label)?.text)).toEqual([
      "three ",
      "four",
    ]);
  });

  it("calls the handler of a link with its parameter, and ignores unknown handlers", () => {
    const { getParts } = createRichText(
      "see <link handler=onEvent param=2><u>this</u></link> <link handler=gone>that</link>",
    );
    for (const each of getParts()) touches.tap(each.node);
    expect(takeCalls()).toEqual(["2"]);
  });
});

it("an audio source plays, pauses and stops through the speaker, and ends with its node", () => {
  const events: string[] = [];
  setSpeaker({
    play(clip, loop, volume) {
      events.push(`play ${clip} ${loop} ${volume}`);
      const say = (word: string) => () => events.push(word);
      return { volume, pause: say("pause"), resume: say("resume"), stop: say("stop") } as Playback;
    },
    playOnce: (clip, volume) => events.push(`once ${clip} ${volume}`),
  });
  const source = getComponentAt(
    addToScene({ components: [part("AudioSource", { clip: "sounds/bg", loop: true, volume: 0.5 })] }),
    AudioSource,
  );
  source.play();
  source.pause();
  source.play();
  source.playOneShot("sounds/fly");
  source.play();
  source.node.destroy();
  setSpeaker();
  expect(events).toEqual([
    "play sounds/bg true 0.5",
    "pause",
    "resume",
    "once sounds/fly 0.5",
    "stop",
    "play sounds/bg true 0.5",
    "stop",
  ]);
});

it("an input blocker keeps touches from the nodes behind it and from its parents", () => {
  const root = addToScene({
    ...box("window", 300, 300),
    components: [part("Button", { clickEvents: [onEvent("window")] })],
    children: [{ ...box("block", 100, 100), components: [part("InputBlocker")] }],
  });
  touches.tap(root);
  expect(takeCalls()).toEqual([]);
  root.children[0].components[0].enabled = false;
  touches.tap(root);
  expect(takeCalls()).toEqual(["window"]);
});

it("a camera is listed for the renderer while it is active", () => {
  const camera = getComponentAt(
    addToScene({ components: [part("Camera", { mask: 1 << 24, zoom: 2 })] }),
    Camera,
  );
  expect(Camera.active).toEqual([camera]);
  camera.node.destroy();
  expect(Camera.active).toEqual([]);
});

it("an opacity component changes the opacity of its node", () => {
  const root = addToScene({ components: [part("Opacity", { opacity: 128 })] });
  getComponentAt(root, Opacity).opacity += 100;
  expect(root.opacity).toBe(228);
});
