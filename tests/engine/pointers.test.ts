import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { clock } from "#engine/clock";
import { game } from "#engine/game";
import { Node, NodeEvent } from "#engine/node";
import { listenToPointers } from "#engine/render/pointers";
import type { TouchEvent, WheelEvent } from "#engine/touch";

/** The canvas on the page: half as large as the scene, and shifted to the right. */
const page = { left: 100, top: 0, width: 360, height: 640 };
const canvas = Object.assign(new EventTarget(), {
  style: {},
  getBoundingClientRect: () => page,
  setPointerCapture() {},
});
let events: unknown[] = [];
/** States in the browser's history. The page's own state is the last one. */
let historyStates: unknown[] = [];
const history = {
  get state() {
    return historyStates.at(-1);
  },
  pushState: (state: unknown) => historyStates.push(state),
};
let ending: AbortController;

/** Sends an event 20 pixels to the right of the canvas's center and 30 above it. */
const send = (name: string, values: object = {}) =>
  canvas.dispatchEvent(
    Object.assign(new Event(name), { clientX: 300, clientY: 290, pointerId: 1, ...values }),
  );

beforeEach(() => {
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("history", history);
  historyStates = [null];
  ending = new AbortController();
  listenToPointers(canvas as never, ending.signal);
  events = [];
  const scene = new Node("scene");
  scene.setSize(720, 1280);
  scene.on(NodeEvent.touchStart, ({ touch }: TouchEvent) => events.push(["start", touch.x, touch.y]));
  scene.on(NodeEvent.touchEnd, () => events.push("end"));
  scene.on(NodeEvent.touchCancel, () => events.push("cancel"));
  scene.on(NodeEvent.wheel, ({ deltaX, deltaY }: WheelEvent) => events.push([deltaX, deltaY]));
  game.runScene(scene);
});

afterEach(() => {
  ending.abort();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

it("a touch gets its position in the scene, and is canceled when the window loses focus", () => {
  send("pointerdown");
  send("pointerup");
  send("pointerdown", { pointerType: "mouse", button: 2 });
  send("pointerdown");
  window.dispatchEvent(new Event("blur"));
  expect(events).toEqual([["start", 40, 60], "end", ["start", 40, 60], "cancel"]);
});

it.each([
  ["keeps its time despite a long frame", 900, true],
  ["begins now if events use another clock", 90_000, false],
])("a touch %s", (_, lag, isEarlier) => {
  const now = clock.steady() + lag;
  vi.spyOn(clock, "steady").mockReturnValue(now);
  game.scene.on(NodeEvent.touchStart, ({ touch }: TouchEvent) => events.push(touch.time < now));
  send("pointerdown");
  expect(events[1]).toBe(isEarlier);
});

it.each([
  ["pixels", 0, 50, [0, -100]],
  ["lines", 1, 3, [0, -120]],
])("the wheel's movement is converted from %s to design units", (_, deltaMode, deltaY, expected) => {
  send("wheel", { deltaMode, deltaX: 0, deltaY });
  expect(events).toEqual([expected]);
});

it.each([
  ["a swipe doesn't go back to the previous page", "wheel", "canvas", { deltaX: -50, deltaY: 3 }, true],
  ["a swipe over a text field doesn't go back", "wheel", "textarea", { deltaX: -50, deltaY: 3 }, true],
  ["the wheel still scrolls a text field", "wheel", "textarea", { deltaX: 0, deltaY: 50 }, false],
  ["the wheel still zooms the page", "wheel", "canvas", { deltaX: 0, deltaY: 50, ctrlKey: true }, false],
  ["a side button of the mouse doesn't go back", "mouseup", "canvas", { button: 3 }, true],
  ["other mouse buttons still work", "mouseup", "canvas", { button: 0 }, false],
])("the browser's own gestures: %s", (_, name, localName, values, isPrevented) => {
  const event = Object.assign(new Event(name, { cancelable: true }), values);
  Object.defineProperty(event, "target", { value: { localName } });
  window.dispatchEvent(event);
  expect(event.defaultPrevented).toBe(isPrevented);
});

it("going back once stays in the game, and the next tap makes that possible again", () => {
  send("pointerup");
  send("pointerup");
  expect(historyStates.length).toBe(2);
  historyStates.pop();
  send("pointerup");
  expect(historyStates.length).toBe(2);
  // The tap that ends the game stores a state for the next page, so a later tap must not add another one.
  historyStates = ["en"];
  send("pointerup");
  expect(historyStates).toEqual(["en"]);
});
