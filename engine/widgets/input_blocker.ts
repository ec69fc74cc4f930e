import { Component, component } from "../component";
import { NodeEvent } from "../node";

/**
 * Prevents touches and the mouse wheel over its node from reaching the nodes behind it, and those above it in
 * the tree.
 */
@component("InputBlocker")
export class InputBlocker extends Component {
  override onEnable() {
    const { touchStart, touchMove, touchEnd, touchCancel, wheel } = NodeEvent;
    for (const event of [touchStart, touchMove, touchEnd, touchCancel, wheel])
      this.node.on(event, (sent: { stop(): void }) => sent.stop(), this);
  }

  override onDisable() {
    this.node.offOwner(this);
  }
}
