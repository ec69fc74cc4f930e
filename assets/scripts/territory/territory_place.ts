import { Component, component } from "#engine/component";
import { NodeEvent } from "#engine/node";

declare module "#kit/build" {
  interface PartValues {
    territory_place: { share: number; further: number };
  }
}

/** A place on a land: on a taller screen all things stand further apart, and no bare lawn lies somewhere. */
@component("territory_place")
export class TerritoryPlace extends Component {
  static override readonly values = ["share", "further"];

  /** Of the land's height lies above it. */
  share = 0;
  /** So many units below that. */
  further = 0;

  override onEnable() {
    this.node.parent?.on(NodeEvent.size, this.stand, this);
    this.stand();
  }

  override onDisable() {
    this.node.parent?.offOwner(this);
  }

  private stand() {
    const { node, share, further } = this;
    if (!node.parent) return;
    const { y, height } = node.parent.box;
    node.y = y + height * (1 - share) - further;
  }
}
