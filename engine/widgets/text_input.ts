import type { Rect } from "../geometry";
import type { AlignX, TextStyle } from "./label";

export type TextKind = "any" | "number" | "password" | "multiline";

/** What an input field needs to know to cover an edit box. */
export interface TextInputOptions {
  kind: TextKind;
  text: string;
  hint: string;
  /** Current position of the text in the scene. */
  readonly box: Rect;
  style: TextStyle | undefined;
  alignX: AlignX;
  /** Called when the player has typed. Returns the text as the edit box accepts it. */
  onChange(text: string): string;
  /** Called when the player presses return, except in a field with several lines. */
  onReturn(): void;
  /** Called when the player leaves the field. */
  onClose(): void;
}

export interface OpenTextInput {
  write(text: string): void;
  /** Removes the field without calling `onClose`. */
  close(): void;
}

/** Source of typed text: an input field of the browser, or a script in a test. */
export interface TextInput {
  open(options: TextInputOptions): OpenTextInput;
}

const noTextInput: TextInput = { open: () => ({ write() {}, close() {} }) };
let textInput = noTextInput;

/** Sets the source of typed text. By default there is none, and only code can set the text of an edit box. */
export function setTextInput(value: TextInput = noTextInput) {
  textInput = value;
}

export function openTextInput(options: TextInputOptions) {
  return textInput.open(options);
}
