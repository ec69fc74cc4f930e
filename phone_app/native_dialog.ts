import { scheduler } from "#engine/scheduler";
import { copyText } from "./copy_text";
import { getPhrases } from "./phrases";

/** A dialog that the phone would show over the game. */
export interface DialogOptions {
  title: string;
  text: string;
  /** Labels of the buttons that agree. Without one, the player can only wait or refuse. */
  yes?: string | string[];
  no: string;
  /** Seconds after which the dialog counts as agreed to. */
  seconds?: number;
  /** Text in large type that the player may copy. */
  code?: string;
}

/** Resolves to 0 if the player refuses, or else to the number of the button that agrees, from 1 on. */
export type ShowDialog = (options: DialogOptions) => Promise<number>;

/**
 * Shows a dialog with a text field, which contains `typed` at first. Resolves to its text, or to undefined if
 * the player refuses.
 */
export type AskForText = (options: DialogOptions, typed: string) => Promise<string | undefined>;

/** Style of all dialogs. Shadows outline white letters, because Chrome before version 123 draws strokes over them. */
const SHEET_STYLE = `
.sheet { width: min(20rem, 80vw); max-height: calc(100% - 5rem); padding: 1.4rem; border: 5px solid #4a2718;
  border-radius: 2rem; background: #fff3dc; color: #7a472a; font: 600 1.1rem Fredoka, sans-serif; text-align: center;
  text-wrap: balance; overflow-wrap: anywhere; }
.sheet::backdrop { background: #2b15109e; }
.sheet h1 { margin: 0; font-size: 1.5rem; }
.sheet button { margin: .2rem .3rem; padding: .5rem 1.4rem; border: 4px solid #4a2718; border-radius: 1.2rem;
  background: #fff; color: inherit; font: inherit; word-break: keep-all; }
.sheet button:not([type]) { background: #6fcb3c; color: #fff;
  text-shadow: 2px 0 #261e1d, -2px 0 #261e1d, 0 2px #261e1d, 0 -2px #261e1d, 1.4px 1.4px #261e1d,
    1.4px -1.4px #261e1d, -1.4px 1.4px #261e1d, -1.4px -1.4px #261e1d; }
.sheet output, .sheet input { display: block; box-sizing: border-box; width: 100%; margin: 0 0 .8rem;
  padding: .5rem 0; border: 3px dashed #c9935f; border-radius: 1rem; background: #fff; color: #4a2718;
  font: 600 1.05rem ui-monospace, monospace; text-align: center; white-space: pre-line; }
.sheet output { padding: .5rem .2rem; font-size: .95rem; -webkit-user-select: all; user-select: all; }
.sheet input { border-style: solid; text-transform: uppercase; }
.sheet :is(button, input):focus-visible { outline: 3px solid #ffd23e; }`;

/**
 * Shows a dialog over the game, as a phone does: see `ShowDialog`. While it is open, the game receives no touches. A
 * text field can be shown above the buttons.
 */
export function showNativeDialog(
  { title, text, yes = [], no, seconds, code }: DialogOptions,
  field?: HTMLInputElement,
): Promise<number> {
  const sheet = document.createElement("dialog");
  sheet.className = "sheet";
  // Keep Escape and a phone's back gesture from answering for the player. Safari only knows the second way.
  sheet.setAttribute("closedby", "none");
  sheet.oncancel = (event) => event.preventDefault();
  // Let the mouse wheel scroll a long list, which the game prevents everywhere else.
  sheet.onwheel = (event) => event.stopPropagation();
  const style = makeElement("style", SHEET_STYLE);
  const paragraph = makeElement("p", text);
  // With this method, the form closes the dialog and returns the value of the pressed button.
  const buttons = document.createElement("form");
  buttons.method = "dialog";
  if (field) buttons.append(field);
  // Show a sign-in code in a line of its own, below the address.
  if (code) buttons.append(makeElement("output", code.replace("#", "#\n")), makeCopyButton(code, sheet));
  const refuseButton = makeButton("0", no);
  // Enter in the text field presses the first submit button, which has to be the one that agrees.
  refuseButton.type = "button";
  refuseButton.onclick = () => sheet.close("0");
  const agreeButtons = [yes].flat().map((label, index) => makeButton(String(index + 1), label));
  // Show a list before the button that refuses all of it.
  if (Array.isArray(yes)) buttons.append(...agreeButtons, refuseButton);
  else buttons.append(refuseButton, ...agreeButtons);
  sheet.append(style, makeElement("h1", title), paragraph, buttons);
  document.body.prepend(sheet);
  sheet.showModal();

  if (seconds) {
    let secondsLeft = seconds;
    const countDown = () => {
      paragraph.textContent = `${text} … ${secondsLeft}`;
      if (secondsLeft-- <= 0) sheet.close("1");
    };
    countDown();
    scheduler.schedule(sheet, countDown, { interval: 1 });
  }
  return new Promise((resolve) => {
    sheet.addEventListener("close", () => {
      // Chrome 126 to 133 closes the dialog anyway if the player presses Escape several times.
      if (!sheet.returnValue) return sheet.showModal();
      scheduler.unscheduleAll(sheet);
      sheet.remove();
      resolve(Number(sheet.returnValue));
    });
  });
}

/** Waits until all dialogs are closed. One of them may show a sign-in code that the player is writing down. */
export async function waitForDialogs() {
  while (document.querySelector("dialog")) await scheduler.wait(1);
}

/** See `AskForText`. */
export async function askForText(options: DialogOptions, typed: string): Promise<string | undefined> {
  const field = document.createElement("input");
  field.value = typed;
  field.required = true;
  field.autocomplete = "off";
  field.ariaLabel = options.title;
  return (await showNativeDialog(options, field)) ? field.value : undefined;
}

function makeElement(name: string, text: string) {
  const element = document.createElement(name);
  element.textContent = text;
  return element;
}

function makeButton(value: string, text: string) {
  const element = makeElement("button", text) as HTMLButtonElement;
  element.value = value;
  return element;
}

function makeCopyButton(text: string, sheet: HTMLElement) {
  const { copy, copied } = getPhrases();
  const button = makeButton("copy", copy);
  // Keeps the dialog open.
  button.type = "button";
  button.onclick = () => {
    copyText(text, sheet);
    button.textContent = copied;
  };
  return button;
}
