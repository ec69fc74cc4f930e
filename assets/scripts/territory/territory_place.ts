import { Component, component } from "#engine/component";
import { NodeEvent } from "#engine/node";

declare module "#kit/build" {
  interface ComponentValues {
    territory_place: { share: number; further: number };
  }
}

/** Positions a part of a camp, so that on taller screens all parts are spread evenly. */
@component("territory_place")
export class TerritoryPlace extends Component {
  static override readonly values = ["share", "further"];

  /** Share of the camp's height above the part. */
  share = 0;
  /** Units by which the part is below the position that `share` gives. */
  further = 0;

  override onEnable() {
    this.node.parent?.on(NodeEvent.size, this.updatePosition, this);
    this.updatePosition();
  }

  override onDisable() {
    this.node.parent?.offOwner(this);
  }

  private updatePosition() {
    const { node, share, further } = this;
    if (!node.parent) return;
    const { y, height } = node.parent.box;
    node.y = y + height * (1 - share) - further;
  }
}
