import { Component, component } from "../component";

/** Lets a binding or a tween by component fade a node with all below it. */
@component("Opacity")
export class Opacity extends Component {
  static override readonly values = ["opacity"];

  /** 0 to 255. */
  get opacity() {
    return this.node.opacity;
  }

  set opacity(value: number) {
    this.node.opacity = value;
  }
}
