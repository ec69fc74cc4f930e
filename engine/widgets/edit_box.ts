import { Component, component } from "../component";
import { NodeEvent } from "../node";
import { translator } from "../translator";
import { truncateText } from "../truncate_text";
import { type ClickHandler, callHandler } from "./button";
import type { Label } from "./label";
import { type OpenTextInput, openTextInput, type TextKind } from "./text_input";

/**
 * A text that the player can edit. While it is edited, an input field of the browser replaces its labels. The
 * handlers in its four lists are called with the edit box.
 */
@component("EditBox")
export class EditBox extends Component {
  static override readonly values = [
    "label",
    "hintLabel",
    "kind",
    "maxLength",
    "hint",
    "text",
    "editingDidBegan",
    "textChanged",
    "editingDidEnded",
    "editingReturn",
  ];

  editingDidBegan: ClickHandler[] = [];
  textChanged: ClickHandler[] = [];
  editingDidEnded: ClickHandler[] = [];
  editingReturn: ClickHandler[] = [];
  kind: TextKind = "any";
  /** Maximum number of characters; 0 for any number. */
  maxLength = 0;
  /** Whether the text is shown unchanged, without translating it. */
  notI18n$ = false;
  protected _text = "";
  protected _hint = "";
  private _label: Label | undefined = undefined;
  private _hintLabel: Label | undefined = undefined;
  private field: OpenTextInput | undefined = undefined;

  /**
   * The text as it is shown. Setting it translates it first, unless `notI18n$` is set. What the player types
   * is never translated.
   */
  get text(): string {
    return this._text;
  }

  set text(value: string | number) {
    const text = String(value ?? "");
    const translation = this.notI18n$ ? undefined : translator.translate(text);
    this._text = this.toAllowedText(translation ?? text);
    this.field?.write(this._text);
    this.updateLabels();
  }

  /** Text that is shown while the edit box is empty. */
  get hint(): string {
    return this._hint;
  }

  set hint(value: string) {
    this._hint = value;
    this.updateLabels();
  }

  get label() {
    return this._label;
  }

  set label(value: Label | undefined) {
    // Don't translate the label's text: the edit box has done so, and the player may type a text key.
    if (value) value.notI18n$ = true;
    this._label = value;
    this.updateLabels();
  }

  get hintLabel() {
    return this._hintLabel;
  }

  set hintLabel(value: Label | undefined) {
    this._hintLabel = value;
    this.updateLabels();
  }

  get isEditing() {
    return this.field !== undefined;
  }

  override onEnable() {
    this.node.on(NodeEvent.touchEnd, this.focus, this);
    this.updateLabels();
  }

  override onDisable() {
    this.node.offOwner(this);
    this.blur();
  }

  /** Lets the player type. Browsers only open the keyboard in response to a tap. */
  focus() {
    if (this.field || !this.enabledInHierarchy) return;
    const shownLabel = this._label ?? this._hintLabel;
    // Place the text like the label if that has a fixed size, otherwise in the whole box.
    const area = shownLabel && shownLabel.overflow !== "none" ? shownLabel.node : this.node;
    this.field = openTextInput({
      kind: this.kind,
      text: this._text,
      // Use the hint as the label shows it, in the player's language.
      hint: this._hintLabel?.text || this._hint,
      get box() {
        return area.worldBox;
      },
      style: shownLabel?.style,
      alignX: shownLabel?.alignX ?? "left",
      onChange: (text) => this.onTyped(text),
      onReturn: () => this.callHandlers(this.editingReturn),
      onClose: () => this.finish(),
    });
    this.updateLabels();
    this.callHandlers(this.editingDidBegan);
  }

  blur() {
    this.field?.close();
    this.finish();
  }

  private finish() {
    if (!this.field) return;
    this.field = undefined;
    this.updateLabels();
    this.callHandlers(this.editingDidEnded);
  }

  private onTyped(typed: string) {
    const text = this.toAllowedText(typed);
    if (text !== this._text) {
      this._text = text;
      this.callHandlers(this.textChanged);
    }
    return this._text;
  }

  private callHandlers(handlers: ClickHandler[]) {
    for (const entry of [...handlers]) callHandler(entry, this);
  }

  private toAllowedText(text: string) {
    let fitting = text;
    if (this.kind === "number") fitting = fitting.replace(/[^\d.-]/g, "");
    if (this.kind !== "multiline") fitting = fitting.replace(/[\r\n]+/g, " ");
    return this.maxLength > 0 ? truncateText(fitting, this.maxLength) : fitting;
  }

  /**
   * Updates the labels. They are hidden while the input field is open, because the field shows the text and
   * the hint itself.
   */
  private updateLabels() {
    const { _label: label, _hintLabel: hintLabel, field } = this;
    if (label) {
      label.text = this.kind === "password" ? "•".repeat([...this._text].length) : this._text;
      label.enabled = !field;
    }
    if (!hintLabel) return;
    hintLabel.text = this._hint;
    hintLabel.enabled = !field && this._text === "";
  }
}
