import { component } from "../component";
import type { Node } from "../node";
import type { TouchEvent } from "../touch";
import { Button, type ClickHandler, callHandler } from "./button";
import type { ToggleContainer } from "./toggle_container";

/**
 * A button that is checked or not. If its parent has a `ToggleContainer`, checking it unchecks the parent's
 * other toggles.
 */
@component("Toggle")
export class Toggle extends Button {
  static override readonly values = [...Button.values, "mark", "checkEvents", "isChecked"];

  /** Called with the toggle after every change by the player or by code, except by `setQuietly`. */
  checkEvents: ClickHandler[] = [];
  private _mark: Node | undefined = undefined;
  private _isChecked = false;

  get isChecked() {
    return this._isChecked;
  }

  set isChecked(value: boolean) {
    this.setChecked(value, true);
  }

  /** A node that is only visible while the toggle is checked. */
  get mark() {
    return this._mark;
  }

  set mark(value: Node | undefined) {
    this._mark = value;
    this.showMark();
  }

  override onLoad() {
    super.onLoad();
    this.showMark();
  }

  /** Checks or unchecks without notifying anyone. */
  setQuietly(value: boolean) {
    this.setChecked(value, false);
  }

  override click(event?: TouchEvent) {
    if (!this.interactable) return;
    // Change the state first, so that the click handlers see the new one. They may change it back.
    this.isChecked = !this._isChecked;
    super.click(event);
  }

  private setChecked(value: boolean, notifies: boolean) {
    const container = this.node?.parent?.getComponent<ToggleContainer>("ToggleContainer");
    if (value === this._isChecked || (!value && container?.mustStayChecked(this))) return;
    this._isChecked = value;
    this.showMark();
    if (value) container?.uncheckOtherToggles(this, notifies);
    // Don't report values set by the prefab, because they aren't changes.
    if (!notifies || !this._isLoaded) return;
    this.node.emit("toggle", this);
    for (const entry of [...this.checkEvents]) callHandler(entry, this);
  }

  private showMark() {
    if (this._mark) this._mark.active = this._isChecked;
  }
}
