import { component } from "../component";
import { Visual } from "../visual";

/**
 * Can freeze what is visible within its node's rectangle. Nothing there is redrawn while `frozen` is true.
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
