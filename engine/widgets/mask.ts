import { component } from "../component";
import { contains } from "../geometry";
import { Visual } from "../visual";

export type MaskShape = "rect" | "ellipse" | "rounded";

/** Clips the nodes below it, and their touches, to a shape as large as its own node. */
@component("Mask")
export class Mask extends Visual {
  static override readonly values = ["shape", "radius", "inverted"];

  readonly kind = "mask";
  private _shape: MaskShape = "rect";
  private _radius = 24;
  private _inverted = false;

  get shape() {
    return this._shape;
  }

  set shape(value: MaskShape) {
    this._shape = value;
    this.redraw();
  }

  /** Radius of the corners of "rounded". */
  get radius() {
    return this._radius;
  }

  set radius(value: number) {
    this._radius = value;
    this.redraw();
  }

  /** Whether the mask is a hole, so that only what is outside the shape is visible and receives touches. */
  get inverted() {
    return this._inverted;
  }

  set inverted(value: boolean) {
    this._inverted = value;
    this.redraw();
  }

  override onEnable() {
    super.onEnable();
    this.node.clip = (x, y) => this.covers(x, y) !== this._inverted;
  }

  override onDisable() {
    super.onDisable();
    this.node.clip = undefined;
  }

  private covers(x: number, y: number) {
    const { box } = this.node;
    if (!contains(box, x, y)) return false;
    if (this._shape === "rect") return true;
    const fromX = Math.abs(x - box.x - box.width / 2);
    const fromY = Math.abs(y - box.y - box.height / 2);
    if (this._shape === "ellipse") return Math.hypot(fromX / box.width, fromY / box.height) <= 0.5;
    const radius = Math.min(this._radius, box.width / 2, box.height / 2);
    const beyondX = fromX - box.width / 2 + radius;
    const beyondY = fromY - box.height / 2 + radius;
    return beyondX <= 0 || beyondY <= 0 || Math.hypot(beyondX, beyondY) <= radius;
  }
}
