import { Component } from "./component";
import { Dirty } from "./node";

/**
 * A visible component. It only holds what is to be drawn; the renderer reads it when its node is marked as
 * changed. `kind` selects the painter.
 */
export abstract class Visual extends Component {
  abstract readonly kind: string;

  /** Makes the renderer read this component again in the next frame. */
  redraw() {
    this.node?.markDirty(Dirty.visual);
  }

  override onEnable() {
    this.redraw();
  }

  override onDisable() {
    this.redraw();
  }
}
