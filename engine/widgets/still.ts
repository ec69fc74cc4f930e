import { component } from "../component";
import { Visual } from "../visual";

/** Can hold still what its node shows, as large as the node: nothing below is drawn anew until it moves again. */
@component("Still")
export class Still extends Visual {
  readonly kind = "still";
  private _held = false;

  get held() {
    return this._held;
  }

  set held(value: boolean) {
    if (value === this._held) return;
    this._held = value;
    this.redraw();
  }
}
