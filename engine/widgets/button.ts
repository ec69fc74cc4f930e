import { Component, type ComponentName, component } from "../component";
import { finger } from "../finger";
import { type Node, NodeEvent } from "../node";
import { reportError } from "../scheduler";
import type { TouchEvent } from "../touch";
import { tween, tweens } from "../tween";
import { Sprite } from "./sprite";

/** A handler named in data: a method of a component on a node. */
export interface ClickHandler {
  target: Node;
  /** Registered name of the component. */
  component: string;
  handler: string;
  customEventData?: unknown;
}

export function callHandler(
  { target, component: name, handler, customEventData }: ClickHandler,
  event: unknown,
) {
  const owner = target.isValid
    ? (target.getComponent(name as ComponentName) as unknown as Record<string, unknown>)
    : undefined;
  const method = owner?.[handler];
  if (typeof method !== "function") return;
  try {
    method.call(owner, event, customEventData);
  } catch (error) {
    reportError(error);
  }
}

/** Paths of the pictures that the button's own sprite shows. */
export interface ButtonLooks {
  up: string;
  down?: string;
  off?: string;
}

/** Calls its handlers when it is released under the finger; gives way while it is held. */
@component("Button")
export class Button extends Component {
  static override readonly values = [
    "looks",
    "face",
    "pressScale",
    "pressDrop",
    "interactable",
    "pays",
    "clickEvents",
  ];

  /** Handlers in the order in which they are called. */
  clickEvents: ClickHandler[] = [];
  /** Size while held; 1 leaves it. */
  pressScale = 1;
  /** How far the face goes down while held. */
  pressDrop = 0;
  /** The part that gives way; the button's own node when there is none. */
  face: Node | undefined = undefined;
  looks: ButtonLooks | undefined = undefined;
  private _pays = false;
  private _deed: unknown = undefined;
  private _interactable = true;
  private held = false;
  private returning = false;
  private rest = { y: 0, scaleX: 1, scaleY: 1 };

  /** A tap costs something. So the button is deaf for the first half second in which it lies under the finger. */
  get pays() {
    return this._pays;
  }

  set pays(value: boolean) {
    if (value && !this._pays) this.renew();
    this._pays = value;
  }

  /**
   * What a tap does, or to whom, where that changes under the finger: a hasty tap still means what it did before, and
   * doesn't count.
   */
  set deed(value: unknown) {
    this.pays = true;
    if (value !== this._deed) this.renew();
    this._deed = value;
  }

  get interactable() {
    return this._interactable;
  }

  set interactable(value: boolean) {
    if (value === this._interactable) return;
    this._interactable = value;
    this.showLook();
    this.node?.emit("interactable-changed", value);
  }

  override onLoad() {
    this.showLook();
  }

  override onEnable() {
    this.node.on(NodeEvent.touchStart, this.press, this);
    this.node.on(NodeEvent.touchEnd, this.release, this);
    this.node.on(NodeEvent.touchCancel, this.cancel, this);
  }

  override onDisable() {
    this.node.offOwner(this);
    if (this.held) this.settle(true);
  }

  /** Does what a tap does. */
  click(event?: TouchEvent) {
    if (!this._interactable) return;
    this.node.emit("click", this, event);
    for (const entry of [...this.clickEvents]) callHandler(entry, event);
  }

  private get moving() {
    return this.face ?? this.node;
  }

  private press(event?: TouchEvent) {
    if (!this._interactable || this.held) return;
    if (this.pays && event && finger.isTooEarlyFor(this.node, event.touch)) {
      event.touch.isIgnored = true;
      return;
    }
    this.held = true;
    const part = this.moving;
    tweens.stopTag("press", part);
    // Pressed again on its way back, the button still returns to where it stood first.
    if (!this.returning) this.rest = { y: part.y, scaleX: part.scaleX, scaleY: part.scaleY };
    const { y, scaleX, scaleY } = this.rest;
    const scale = this.pressScale;
    this.showLook();
    tween(part)
      .withTag("press")
      .to(
        0.06,
        { y: y - this.pressDrop, scaleX: scaleX * scale, scaleY: scaleY * scale },
        { easing: "quadOut" },
      )
      .start();
  }

  private release(event: TouchEvent) {
    const { held } = this;
    // It may have turned grey under the finger, and comes up all the same.
    if (held) this.settle(false);
    if (!this._interactable) this.refuse();
    else if (held) this.click(event);
  }

  /** What lies on it now was meant for what it did until now. */
  private renew() {
    finger.findsChanged(this.node);
    this.cancel();
  }

  private cancel() {
    if (this.held) this.settle(false);
  }

  /** A grey button says no with a shake; why, its screen says. */
  private refuse() {
    this.node.emit("click-refused", this);
    const part = this.moving;
    if (tweens.hasTag("refuse", part)) return;
    const shake = tween(part).by(0.025, { x: 6 }).by(0.05, { x: -12 }).by(0.025, { x: 6 });
    tween(part).withTag("refuse").repeat(2, shake).start();
  }

  private showLook() {
    const sprite = this.looks && this.node?.getComponent(Sprite);
    if (!sprite || !this.looks) return;
    const { up, down, off } = this.looks;
    sprite.frame = (!this._interactable && off) || (this.held && down) || up;
  }

  private settle(atOnce: boolean) {
    this.held = false;
    this.returning = !atOnce;
    this.showLook();
    const part = this.moving;
    tweens.stopTag("press", part);
    if (atOnce) Object.assign(part, this.rest);
    else
      tween(part)
        .withTag("press")
        .to(0.18, { ...this.rest }, { easing: "backOut" })
        .call(() => {
          this.returning = false;
        })
        .start();
  }
}
