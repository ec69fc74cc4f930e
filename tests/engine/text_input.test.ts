import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createBrowserTextInput } from "#engine/render/text_input";

const ENTER = 13;

const makeField = () =>
  Object.assign(new EventTarget(), { value: "", style: {}, remove: vi.fn(), focus() {}, blur: vi.fn() });
let field: ReturnType<typeof makeField>;
const countCalls = (...functions: ReturnType<typeof vi.fn>[]) =>
  functions.map(({ mock }) => mock.calls.length);

beforeEach(() => {
  field = makeField();
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("document", { createElement: () => field, body: { append() {} } });
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

function open() {
  const canvas = { getBoundingClientRect: () => ({ left: 0, top: 0, width: 720 }) } as HTMLElement;
  const onChange = vi.fn((text: string) => text);
  const onReturn = vi.fn();
  const onClose = vi.fn();
  createBrowserTextInput(canvas).open({
    kind: "any",
    text: "",
    hint: "",
    alignX: "left",
    style: undefined,
    box: { x: 0, y: 0, width: 100, height: 30 },
    onChange,
    onReturn,
    onClose,
  });
  return { onChange, onReturn, onClose };
}

it("ends the input with the Enter key, but not when that only completes a word", () => {
  const { onReturn, onClose } = open();
  const press = (keyCode: number, isComposing = false) =>
    field.dispatchEvent(Object.assign(new Event("keydown"), { key: "Enter", keyCode, isComposing }));
  press(ENTER, true);
  // In Safari, the word is already complete when the key is reported.
  press(229);
  expect(countCalls(onReturn, field.blur, onClose)).toEqual([0, 0, 0]);
  press(ENTER);
  // The input has ended, even in browsers that report no blur.
  expect(countCalls(onReturn, field.blur, onClose)).toEqual([1, 1, 1]);
});

it("lets the player see that a text was cut before a key or a tap sends it", () => {
  vi.useFakeTimers();
  const { onChange, onReturn } = open();
  onChange.mockImplementation((text) => text.slice(0, 5));
  const pressEnter = () =>
    field.dispatchEvent(Object.assign(new Event("keydown"), { key: "Enter", keyCode: ENTER }));
  field.value = "hello there";
  field.dispatchEvent(new Event("compositionend"));
  pressEnter();
  expect(field.value).toBe("hello");
  expect(onReturn).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1000);
  pressEnter();
  expect(onReturn).toHaveBeenCalledOnce();

  open().onChange.mockImplementation((text) => text.slice(0, 5));
  field.value = "hello there";
  const tap = new Event("pointerdown");
  const stop = vi.spyOn(tap, "stopPropagation");
  window.dispatchEvent(tap);
  expect(stop).toHaveBeenCalledOnce();
});

it("stays open if the tap that opened it was next to the text", () => {
  open();
  const press = new Event("mousedown", { cancelable: true });
  window.dispatchEvent(press);
  expect(press.defaultPrevented).toBe(true);
});

it.each(["pointerup", "pointercancel"])(
  "reports the text when a button is pressed, and keeps a phone's keyboard until the touch ends: %s",
  (end) => {
    const { onChange, onClose } = open();
    // The word is still being composed.
    field.value = "hello";
    window.dispatchEvent(new Event("pointerdown"));
    expect(onChange).toHaveBeenCalledWith("hello");
    expect(countCalls(onClose, field.remove)).toEqual([1, 0]);
    window.dispatchEvent(new Event(end));
    expect(countCalls(onClose, field.remove)).toEqual([1, 1]);
  },
);
