import { Component } from "./component";
import { Dirty } from "./node";

/**
 * A component that can be seen. It only holds what is to be drawn; the picture reads it when the node is
 * marked. `kind` tells the picture which painter to use.
 */
export abstract class Visual extends Component {
  abstract readonly kind: string;

  /** Asks the picture to read this component again in the next frame. */
  redraw() {
    this.node?.changed(Dirty.visual);
  }

  override onEnable() {
    this.redraw();
  }

  override onDisable() {
    this.redraw();
  }
}
