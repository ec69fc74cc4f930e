import type { Rect } from "../geometry";
import type { AlignX, TextStyle } from "./label";

export type TextKind = "any" | "number" | "password" | "multiline";

/** What a field needs to know to lie over an edit box. */
export interface TextInputOptions {
  kind: TextKind;
  text: string;
  hint: string;
  /** Where the text stands in the scene now. */
  readonly box: Rect;
  style: TextStyle | undefined;
  alignX: AlignX;
  /** The player typed; answers the text as the edit box takes it. */
  onChange(text: string): string;
  /** The player pressed return, except in a field of several lines. */
  onReturn(): void;
  /** The player left the field. */
  onClose(): void;
}

export interface OpenTextInput {
  write(text: string): void;
  /** Takes the field away, without a call to `onClose`. */
  close(): void;
}

/** Where players really type: a field of the browser, or a script in a test. */
export interface TextInput {
  open(options: TextInputOptions): OpenTextInput;
}

const none: TextInput = { open: () => ({ write() {}, close() {} }) };
let input = none;

/** Sets where players type; without one, an edit box takes its text from code only. */
export function setTextInput(value: TextInput = none) {
  input = value;
}

export function openTextInput(options: TextInputOptions) {
  return input.open(options);
}
