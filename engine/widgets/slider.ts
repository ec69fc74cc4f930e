import { Component, component } from "../component";
import { type Node, NodeEvent } from "../node";
import type { TouchEvent } from "../touch";
import { type ClickHandler, callHandler } from "./button";

/**
 * A handle that the finger moves along its node, from 0 to 1. The node emits "slide" for every movement, and
 * "slide-ended" when the finger is lifted.
 */
@component("Slider")
export class Slider extends Component {
  static override readonly values = ["handle", "upright", "interactable", "slideEvents", "progress"];

  upright = false;
  interactable = true;
  /** Called with the slider whenever the finger has changed `progress`. */
  slideEvents: ClickHandler[] = [];
  private _handle: Node | undefined = undefined;
  private _progress = 0;

  get progress() {
    return this._progress;
  }

  set progress(value: number) {
    this._progress = Math.max(0, Math.min(1, value || 0));
    this.updateHandle();
  }

  get handle() {
    return this._handle;
  }

  /** The node that the finger moves. Must be a child of the slider's node. */
  set handle(value: Node | undefined) {
    this._handle = value;
    this.updateHandle();
  }

  override onEnable() {
    this.node.on(NodeEvent.touchStart, this.grab, this);
    this.node.on(NodeEvent.touchMove, this.slide, this);
    this.node.on(NodeEvent.touchEnd, this.release, this);
    this.node.on(NodeEvent.touchCancel, this.release, this);
    this.node.on(NodeEvent.size, this.updateHandle, this);
    this.updateHandle();
  }

  override onDisable() {
    this.node.offOwner(this);
  }

  private grab(event: TouchEvent) {
    if (!this.interactable) return;
    // Claim the touch, because a list around the slider would otherwise scroll with it.
    event.touch.claim(this.node);
    this.slide(event);
  }

  private slide({ touch }: TouchEvent) {
    if (touch.owner !== this.node) return;
    const { x, y, width, height } = this.node.box;
    const point = this.node.toLocal(touch.x, touch.y);
    const before = this._progress;
    this.progress = this.upright ? (point.y - y) / height : (point.x - x) / width;
    if (this._progress === before) return;
    this.node.emit("slide", this);
    for (const entry of [...this.slideEvents]) callHandler(entry, this);
  }

  private release({ touch }: TouchEvent) {
    if (touch.owner === this.node) this.node.emit("slide-ended", this);
  }

  private updateHandle() {
    const handle = this._handle;
    if (!handle) return;
    const { x, y, width, height } = this.node.box;
    if (this.upright) handle.y = y + height * this._progress;
    else handle.x = x + width * this._progress;
  }
}
