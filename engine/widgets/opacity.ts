import { Component, component } from "../component";

/** Lets bindings and tweens that work on components fade a node, with everything below it. */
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
