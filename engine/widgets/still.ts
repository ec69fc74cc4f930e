import { component } from "../component";
import { Visual } from "../visual";

/**
 * Can freeze its node with everything below it, cropped to the node's rectangle. While `frozen` is true,
 * nothing there is redrawn. Freezing waits until everything there has loaded.
 */
@component("Still")
export class Still extends Visual {
  readonly kind = "still";
  private _frozen = false;

  get frozen() {
    return this._frozen;
  }

  set frozen(value: boolean) {
    if (value === this._frozen) return;
    this._frozen = value;
    this.redraw();
  }
}
