import { clock } from "../clock";
import { game } from "../game";
import type { OpenTextInput, TextInput, TextInputOptions } from "../widgets/text_input";

/** Key code that browsers report for every key of an input method's composition. */
const COMPOSING_KEY_CODE = 229;
/** Milliseconds after a text was cut in which taps and keys don't send it, so that the player sees what is left. */
const READING_MS = 500;

/** Places input fields of the browser over the game while the player types. They use the page's font. */
export function createBrowserTextInput(canvas: HTMLElement): TextInput {
  return { open: (options) => openField(canvas, options) };
}

function openField(canvas: HTMLElement, options: TextInputOptions): OpenTextInput {
  const field = createField(options);
  const updatePosition = () => positionOver(field, canvas, options);
  const listening = new AbortController();
  const { signal } = listening;
  const close = () => {
    listening.abort();
    field.remove();
  };
  const finish = () => {
    close();
    options.onClose();
  };
  const leave = () => {
    field.blur();
    // Finish here if the blur event hasn't done it, because Firefox sends none in a window without focus.
    if (!signal.aborted) finish();
  };
  let cutTime = Number.NEGATIVE_INFINITY;
  const change = () => {
    const accepted = options.onChange(field.value);
    if (accepted === field.value) return;
    field.value = accepted;
    cutTime = clock.steady();
  };
  // Phones' keyboards compose whole words, so the tap or key that sends a text may be what ends its last word and
  // cuts it. Ignore this tap or key, so that players don't pay for a name that they haven't seen.
  const isCutUnread = () => clock.steady() - cutTime < READING_MS;

  field.addEventListener("compositionend", change, { signal });
  field.addEventListener(
    "input",
    (event) => {
      // Wait until a character composed from several keys is complete, because a correction would interrupt
      // it.
      if (!(event as InputEvent).isComposing) change();
    },
    { signal },
  );
  field.addEventListener(
    "keydown",
    (event) => {
      const { key, keyCode, isComposing } = event as KeyboardEvent;
      event.stopPropagation();
      // Check the key code as well, because in Safari a composition ends before the event of the key that
      // ends it.
      const isInWord = isComposing || keyCode === COMPOSING_KEY_CODE;
      if (key !== "Enter" || isInWord || options.kind === "multiline" || isCutUnread()) return;
      options.onReturn();
      leave();
    },
    { signal },
  );
  field.addEventListener("blur", finish, { signal });
  window.addEventListener(
    "pointerdown",
    (event) => {
      if (event.target === field) return;
      // Include text that is still being composed.
      change();
      if (isCutUnread()) event.stopPropagation();
      listening.abort();
      options.onClose();
      // Removing the field closes a phone's keyboard and moves the page, so wait until the finger is lifted.
      field.style.opacity = "0";
      const lifted = new AbortController();
      const remove = () => {
        lifted.abort();
        field.blur();
        field.remove();
      };
      for (const end of ["pointerup", "pointercancel"])
        window.addEventListener(end, remove, { signal: lifted.signal, capture: true });
    },
    { signal, capture: true },
  );
  // Prevent the mouse press that browsers simulate after a tap. Outside the field, it would take away the
  // focus.
  window.addEventListener(
    "mousedown",
    (event) => {
      if (event.target !== field) event.preventDefault();
    },
    { signal },
  );
  document.body.append(field);
  updatePosition();
  // Update the position in every frame, because a phone's keyboard resizes the window and moves the scene.
  signal.addEventListener("abort", game.onFrameEnd(updatePosition));
  field.focus();
  return {
    write(text) {
      if (text !== field.value) field.value = text;
    },
    close,
  };
}

function createField({ kind, text, hint, style, alignX }: TextInputOptions) {
  const field = document.createElement(kind === "multiline" ? "textarea" : "input");
  if (kind === "password") field.setAttribute("type", "password");
  if (kind === "number") field.inputMode = "decimal";
  field.value = text;
  field.placeholder = hint;
  field.autocomplete = "off";
  field.spellcheck = false;
  Object.assign(field.style, {
    position: "fixed",
    left: "0",
    top: "0",
    boxSizing: "border-box",
    margin: "0",
    padding: "0",
    border: "0",
    outline: "0",
    resize: "none",
    background: "transparent",
    transformOrigin: "0 0",
    textAlign: alignX,
    fontFamily: "inherit",
    fontSize: `${style?.size ?? 26}px`,
    fontWeight: `${style?.weight ?? 600}`,
    color: style?.color ?? "inherit",
  });
  return field;
}

/** Scales the field as a whole, because phones zoom into the page for text smaller than 16 pixels. */
function positionOver(field: HTMLElement, canvas: HTMLElement, { box }: TextInputOptions) {
  const page = canvas.getBoundingClientRect();
  const scale = page.width / game.visibleSize.width;
  const left = page.left + (box.x + game.visibleSize.width / 2) * scale;
  const top = page.top + (game.visibleSize.height / 2 - box.y - box.height) * scale;
  Object.assign(field.style, {
    width: `${box.width}px`,
    height: `${box.height}px`,
    transform: `translate(${left}px, ${top}px) scale(${scale})`,
  });
}
