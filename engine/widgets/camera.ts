import { Component, component } from "../component";
import { Dirty } from "../node";

/**
 * Shows the nodes whose layer bit is in its mask, as seen from the position of its own node. A layer that
 * loses its camera stays where it was last drawn. A scene without cameras is drawn as it is.
 */
@component("Camera")
export class Camera extends Component {
  static override readonly values = ["mask", "zoom"];

  /** All enabled cameras. A layer belongs to the first one that shows it. */
  static readonly active: Camera[] = [];

  private _mask = -1;
  private _zoom = 1;

  get mask() {
    return this._mask;
  }

  set mask(value: number) {
    if (value === this._mask) return;
    this._mask = value;
    this.node.markDirty(Dirty.visual);
  }

  /** Scale of the view: 2 shows everything twice as large. */
  get zoom() {
    return this._zoom;
  }

  set zoom(value: number) {
    if (value === this._zoom) return;
    this._zoom = value;
    this.node.markDirty(Dirty.visual);
  }

  override onEnable() {
    Camera.active.push(this);
    this.node.markDirty(Dirty.visual);
  }

  override onDisable() {
    Camera.active.splice(Camera.active.indexOf(this), 1);
    this.node.markDirty(Dirty.visual);
  }
}
