import { expect, it, vi } from "vitest";
import { browserTextInput } from "#engine/render/text_input";

const ENTER = 13;

it("ends the line with the Enter key, but not when that only ends a word", () => {
  const field = Object.assign(new EventTarget(), { style: {}, remove() {}, focus() {}, blur: vi.fn() });
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("document", { createElement: () => field, body: { append() {} } });
  const canvas = { getBoundingClientRect: () => ({ left: 0, top: 0, width: 720 }) } as HTMLElement;
  const [onReturn, onClose] = [vi.fn(), vi.fn()];
  browserTextInput(canvas).open({
    ...{ kind: "any", text: "", hint: "", alignX: "left", style: undefined },
    ...{ box: { x: 0, y: 0, width: 100, height: 30 }, onChange: (text) => text, onReturn, onClose },
  });
  const press = (keyCode: number, isComposing = false) =>
    field.dispatchEvent(Object.assign(new Event("keydown"), { key: "Enter", keyCode, isComposing }));
  press(ENTER, true);
  // Safari's word is over by then.
  press(229);
  expect([onReturn, field.blur, onClose].map(({ mock }) => mock.calls.length)).toEqual([0, 0, 0]);
  press(ENTER);
  // Also where the browser tells of no blur.
  expect([onReturn, field.blur, onClose].map(({ mock }) => mock.calls.length)).toEqual([1, 1, 1]);
  vi.unstubAllGlobals();
});
