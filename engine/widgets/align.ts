import { Component, component } from "../component";
import { type Node, NodeEvent } from "../node";
import { getViewRect, watchView } from "./view_watch";

/** Design units, or a share of the available space: "10%". */
export type Margin = number | `${number}%`;

type Side = "left" | "right" | "top" | "bottom" | "centerX" | "centerY";

/**
 * Keeps its node at a distance from the edges or the center of its parent. Two opposite margins stretch it.
 * It only acts when it is enabled or a size changes, so the node may be moved in between.
 */
@component("Align")
export class Align extends Component {
  static override readonly values = [
    "left",
    "right",
    "top",
    "bottom",
    "centerX",
    "centerY",
    "cover",
    "screen",
  ];

  left: Margin | undefined = undefined;
  right: Margin | undefined = undefined;
  top: Margin | undefined = undefined;
  bottom: Margin | undefined = undefined;
  /** Distance to the right of the center. */
  centerX: Margin | undefined = undefined;
  /** Distance above the center. */
  centerY: Margin | undefined = undefined;
  /**
   * Whether the node is enlarged or reduced until it just covers the whole space, as a background does. It
   * keeps its proportions, so it may extend beyond the space.
   */
  cover = false;
  /**
   * Whether the node is aligned with the visible area instead of its parent. The parent's origin must be at
   * the center of the screen.
   */
  screen = false;
  private isUpdating = false;
  private unwatch = () => {};

  override onEnable() {
    this.watch();
    this.updateAlignment();
  }

  override onDisable() {
    this.unwatch();
  }

  /** Aligns the node now. */
  updateAlignment() {
    if (this.isUpdating) return;
    this.isUpdating = true;
    const { node } = this;
    const room = this.screen || !node.parent ? getViewRect() : node.parent.box;
    if (this.cover && node.width > 0 && node.height > 0) {
      const factor = Math.max(room.width / node.width, room.height / node.height);
      node.setSize(node.width * factor, node.height * factor);
    }
    const scaleX = Math.abs(node.scaleX) || 1;
    const scaleY = Math.abs(node.scaleY) || 1;
    const horizontal = this.alignAxis("left", "right", "centerX", room.width, node.width * scaleX);
    const vertical = this.alignAxis("bottom", "top", "centerY", room.height, node.height * scaleY);
    node.setSize(
      horizontal ? horizontal.length / scaleX : node.width,
      vertical ? vertical.length / scaleY : node.height,
    );
    // Reverse the anchor of a mirrored node, which extends as far to the left as it otherwise would to the
    // right.
    const anchorX = node.scaleX < 0 ? 1 - node.anchorX : node.anchorX;
    const anchorY = node.scaleY < 0 ? 1 - node.anchorY : node.anchorY;
    node.setPosition(
      horizontal ? room.x + horizontal.start + anchorX * horizontal.length : node.x,
      vertical ? room.y + vertical.start + anchorY * vertical.length : node.y,
    );
    this.isUpdating = false;
  }

  /**
   * Returns the node's start and length in one direction, as its margins require; undefined without margins.
   */
  private alignAxis(lowSide: Side, highSide: Side, middleSide: Side, room: number, length: number) {
    const lowMargin = this.getMargin(lowSide, room);
    const highMargin = this.getMargin(highSide, room);
    const middleMargin = this.getMargin(middleSide, room) ?? (this.cover ? 0 : undefined);
    if (lowMargin !== undefined && highMargin !== undefined)
      return { start: lowMargin, length: Math.max(0, room - lowMargin - highMargin) };
    if (lowMargin !== undefined) return { start: lowMargin, length };
    if (highMargin !== undefined) return { start: room - highMargin - length, length };
    return middleMargin === undefined ? undefined : { start: (room - length) / 2 + middleMargin, length };
  }

  private getMargin(side: Side, room: number) {
    const value = this[side];
    return typeof value === "string" ? (Number.parseFloat(value) / 100) * room : value;
  }

  private watch() {
    const { node } = this;
    const { parent } = node;
    node.on(NodeEvent.size, this.updateAlignment, this);
    if (this.screen || !parent) {
      const unwatchView = watchView(node, () => this.updateAlignment());
      this.unwatch = () => {
        node.offOwner(this);
        unwatchView();
      };
      return;
    }
    parent.on(NodeEvent.size, this.updateAlignment, this);
    parent.on(NodeEvent.childRemoved, this.onChildRemoved, this);
    this.unwatch = () => {
      node.offOwner(this);
      parent.offOwner(this);
    };
  }

  /**
   * Follows the node to a new parent. `onEnable` doesn't, because a node that moves between active parents
   * stays enabled.
   */
  private onChildRemoved(child: Node) {
    if (child !== this.node) return;
    this.unwatch();
    this.scheduleOnce(this.watchNewParent);
  }

  private watchNewParent() {
    if (!this.enabledInHierarchy) return;
    this.unwatch();
    this.onEnable();
  }
}
