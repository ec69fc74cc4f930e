import { Component, component } from "../component";
import { NodeEvent } from "../node";
import { Toggle } from "./toggle";

/** Keeps exactly one toggle on the children of its node checked, or at most one if `allowNone` is set. */
@component("ToggleContainer")
export class ToggleContainer extends Component {
  static override readonly values = ["allowNone"];

  /** Whether all toggles may be unchecked. If so, a tap on the checked toggle unchecks it. */
  allowNone = false;

  get toggles(): Toggle[] {
    return this.node.children.flatMap((child) => child.getComponent(Toggle) ?? []);
  }

  /** Index of the checked toggle, or -1. */
  get index() {
    return this.toggles.findIndex((toggle) => toggle.isChecked);
  }

  set index(value: number) {
    const { toggles } = this;
    if (toggles[value]) toggles[value].isChecked = true;
    else for (const toggle of toggles) toggle.isChecked = false;
  }

  override onEnable() {
    this.node.on(NodeEvent.childAdded, this.ensureOneChecked, this);
    this.node.on(NodeEvent.childRemoved, this.ensureOneChecked, this);
    this.ensureOneChecked();
  }

  override onDisable() {
    this.node.offOwner(this);
  }

  /** @internal Whether the toggle must stay checked, because no other one is. */
  mustStayChecked(toggle: Toggle) {
    return !this.allowNone && this.toggles.every((other) => other === toggle || !other.isChecked);
  }

  /** @internal */
  uncheckOtherToggles(checked: Toggle, notifies: boolean) {
    for (const toggle of this.toggles) {
      if (toggle === checked) continue;
      if (notifies) toggle.isChecked = false;
      else toggle.setQuietly(false);
    }
  }

  private ensureOneChecked() {
    const { toggles } = this;
    const firstToggle =
      toggles.find((toggle) => toggle.isChecked) ??
      (this.allowNone ? undefined : toggles.find((toggle) => toggle.node.active));
    if (!firstToggle) return;
    firstToggle.setQuietly(true);
    this.uncheckOtherToggles(firstToggle, false);
  }
}
