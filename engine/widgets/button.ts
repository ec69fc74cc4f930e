import { Component, type ComponentName, component } from "../component";
import { type Node, NodeEvent } from "../node";
import { reportError } from "../scheduler";
import { tapGuard } from "../tap_guard";
import type { TouchEvent } from "../touch";
import { tween, tweens } from "../tween";
import { Sprite } from "./sprite";

/** A handler named in a prefab's data: a method of a component on a node. */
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

/** Paths of the images that the button's own sprite shows. */
export interface ButtonLooks {
  up: string;
  down?: string;
  off?: string;
}

/** A button that calls its handlers when the finger is lifted on it. It moves while pressed. */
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
  /** Scale while pressed; 1 for no change. */
  pressScale = 1;
  /** Distance that the face moves down while pressed. */
  pressDrop = 0;
  /** The part that moves when pressed. By default, that is the button's own node. */
  face: Node | undefined = undefined;
  looks: ButtonLooks | undefined = undefined;
  private _pays = false;
  private _actionKey: unknown = undefined;
  private _interactable = true;
  private isPressed = false;
  private isReturning = false;
  private restPose = { y: 0, scaleX: 1, scaleY: 1 };

  /**
   * Whether a tap costs something. For half a second after it appears, the button then ignores taps in the
   * same spot as the last tap.
   */
  get pays() {
    return this._pays;
  }

  set pays(value: boolean) {
    if (value && !this._pays) this.resetTap();
    this._pays = value;
  }

  /**
   * Identifies what a tap does, if that can change while the button is visible. A tap right after a change
   * was meant for the previous action, and is ignored.
   */
  set actionKey(value: unknown) {
    this.pays = true;
    if (value !== this._actionKey) this.resetTap();
    this._actionKey = value;
  }

  get interactable() {
    return this._interactable;
  }

  set interactable(value: boolean) {
    if (value === this._interactable) return;
    this._interactable = value;
    this.updateImage();
    this.node?.emit("interactable-changed", value);
  }

  override onLoad() {
    this.updateImage();
  }

  override onEnable() {
    this.node.on(NodeEvent.touchStart, this.press, this);
    this.node.on(NodeEvent.touchEnd, this.release, this);
    this.node.on(NodeEvent.touchCancel, this.cancel, this);
  }

  override onDisable() {
    this.node.offOwner(this);
    if (this.isPressed) this.returnToRest(true);
  }

  /** Calls the handlers, as a tap does. Does nothing while the button is disabled. */
  click(event?: TouchEvent) {
    if (!this._interactable) return;
    this.node.emit("click", this, event);
    for (const entry of [...this.clickEvents]) callHandler(entry, event);
  }

  private get movingPart() {
    return this.face ?? this.node;
  }

  private press(event?: TouchEvent) {
    if (!this._interactable || this.isPressed) return;
    if (this.pays && event && tapGuard.isTooEarlyFor(this.node, event.touch)) {
      event.touch.isIgnored = true;
      return;
    }
    this.isPressed = true;
    const part = this.movingPart;
    tweens.stopTag("press", part);
    // Only store the position of a button at rest. One that is pressed again while moving back keeps its
    // original position.
    if (!this.isReturning) this.restPose = { y: part.y, scaleX: part.scaleX, scaleY: part.scaleY };
    const { y, scaleX, scaleY } = this.restPose;
    const scale = this.pressScale;
    this.updateImage();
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
    const { isPressed } = this;
    // Move the button back even if it was disabled while pressed.
    if (isPressed) this.returnToRest(false);
    if (!this._interactable) this.refuse();
    else if (isPressed) this.click(event);
  }

  /** Cancels the current touch, which was meant for the button's previous action. */
  private resetTap() {
    tapGuard.noteChange(this.node);
    this.cancel();
  }

  private cancel() {
    if (this.isPressed) this.returnToRest(false);
  }

  /** Shakes a disabled button. The screen can listen to "click-refused" to tell the player the reason. */
  private refuse() {
    this.node.emit("click-refused", this);
    const part = this.movingPart;
    if (tweens.hasTag("refuse", part)) return;
    const shake = tween(part).by(0.025, { x: 6 }).by(0.05, { x: -12 }).by(0.025, { x: 6 });
    tween(part).withTag("refuse").repeat(2, shake).start();
  }

  private updateImage() {
    const sprite = this.looks && this.node?.getComponent(Sprite);
    if (!sprite || !this.looks) return;
    const { up, down, off } = this.looks;
    sprite.frame = (!this._interactable && off) || (this.isPressed && down) || up;
  }

  private returnToRest(immediately: boolean) {
    this.isPressed = false;
    this.isReturning = !immediately;
    this.updateImage();
    const part = this.movingPart;
    tweens.stopTag("press", part);
    if (immediately) Object.assign(part, this.restPose);
    else
      tween(part)
        .withTag("press")
        .to(0.18, { ...this.restPose }, { easing: "backOut" })
        .call(() => {
          this.isReturning = false;
        })
        .start();
  }
}
