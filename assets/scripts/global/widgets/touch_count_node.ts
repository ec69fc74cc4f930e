import { Component, component } from "#engine/component";
import { NodeEvent } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import { Button } from "#engine/widgets/button";
import { GF } from "#scripts/global/facts/global_functions";

export interface HoldOptions {
  /** Seconds between two steps. */
  interval?: number;
  /** Seconds until the second step: a tap is a single one. */
  delay?: number;
  oneCall?(): void;
  /** Gets the number of steps. */
  endCall?(count: number): void;
}

/** Lets a button do its work again and again while it is held. */
@component("touch_count_node")
export class TouchCountNode extends Component {
  private options: HoldOptions = {};
  private available = true;
  /** Steps of the current hold; nothing while there is none. */
  private count: number | undefined = undefined;

  setParams(options: HoldOptions) {
    this.options = options;
  }

  /** The second flag, normally the opposite of the first, makes the button look grey. */
  setAvailable(available: boolean, grey = !available) {
    this.available = available;
    const button = this.getComponent(Button);
    if (button) button.interactable = available;
    GF.setNodeGray(this.node, grey);
    if (!available) this.onBtnTouchEnd();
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

  /** Ends the hold, by the finger or when there is nothing to pay the next step with. */
  onBtnTouchEnd() {
    const { count } = this;
    if (count === undefined) return;
    this.count = undefined;
    this.unschedule(this.step);
    this.options.endCall?.(count);
  }

  private begin(event?: TouchEvent) {
    // The button beside it knows whether the finger means it.
    if (event?.touch.isIgnored || !this.available || this.count !== undefined) return;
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
