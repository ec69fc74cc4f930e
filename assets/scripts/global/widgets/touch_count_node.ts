import { Component, component } from "#engine/component";
import { NodeEvent } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import { Button } from "#engine/widgets/button";
import { GF } from "#scripts/global/definitions/global_functions";

export interface HoldOptions {
  /** Seconds between two steps. Each step repeats the button's action. */
  interval?: number;
  /** Seconds until the second step, so that a tap is a single step. */
  delay?: number;
  oneCall?(): void;
  /** Called with the number of steps. */
  endCall?(count: number): void;
}

/** Repeats the action of a button while it is held. */
@component("touch_count_node")
export class TouchCountNode extends Component {
  private options: HoldOptions = {};
  private isAvailable = true;
  /** Number of steps in the current hold; undefined if there is none. */
  private count: number | undefined = undefined;

  setParams(options: HoldOptions) {
    this.options = options;
  }

  /**
   * Enables or disables the button. `isGray` decides whether it looks gray. By default, it does if it is
   * disabled.
   */
  setAvailable(isAvailable: boolean, isGray = !isAvailable) {
    this.isAvailable = isAvailable;
    const button = this.getComponent(Button);
    if (button) button.interactable = isAvailable;
    GF.setNodeGray(this.node, isGray);
    if (!isAvailable) this.onBtnTouchEnd();
  }

  override onEnable() {
    this.node.on(NodeEvent.touchStart, this.begin, this);
    this.node.on(NodeEvent.touchEnd, this.onBtnTouchEnd, this);
    this.node.on(NodeEvent.touchCancel, this.onBtnTouchEnd, this);
  }

  override onDisable() {
    this.node.offOwner(this);
    this.onBtnTouchEnd();
  }

  /**
   * Ends the hold. Screens also call this themselves, for example when the player can't pay for the next
   * step.
   */
  onBtnTouchEnd() {
    const { count } = this;
    if (count === undefined) return;
    this.count = undefined;
    this.unschedule(this.step);
    this.options.endCall?.(count);
  }

  private begin(event?: TouchEvent) {
    // Ignore touches that seem unintended. The button on the same node has marked them.
    if (event?.touch.isIgnored || !this.isAvailable || this.count !== undefined) return;
    this.count = 0;
    const { interval = 0.1, delay = 0.4 } = this.options;
    this.schedule(this.step, interval, undefined, delay);
    this.step();
  }

  private step() {
    if (this.count === undefined) return;
    this.count++;
    this.options.oneCall?.();
  }
}
