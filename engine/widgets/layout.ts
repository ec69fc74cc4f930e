import { Component, component } from "../component";
import { game } from "../game";
import { type Node, NodeEvent } from "../node";
import { type AlignX, type AlignY, Label } from "./label";
import { RichText } from "./rich_text";

/** "grid": rows of cells, all as large as the largest child. */
export type LayoutType = "row" | "column" | "grid";
/** Position of the first child. */
export type Corner = "top-left" | "top-right" | "bottom-left" | "bottom-right";

/** "Along" is the direction in which the children follow each other, "across" the other one. */
interface Item {
  node: Node;
  along: number;
  across: number;
  /** Length that the item takes up along the line. In a grid, this can be more than its own length. */
  cell: number;
}

interface Line {
  items: Item[];
  along: number;
  across: number;
}

const ALIGNMENT_SHARES = { left: 0, center: 0.5, right: 1, top: 0, middle: 0.5, bottom: 1 };
const staleLayouts = new Set<Layout>();

/**
 * Arranges the active children of its node. Changes are collected and applied once at the end of the frame,
 * or immediately by `updateLayout`.
 */
@component("Layout")
export class Layout extends Component {
  static override readonly values = [
    "type",
    "spacing",
    "padding",
    "alignX",
    "alignY",
    "corner",
    "wraps",
    "columns",
    "fits",
    "shrinks",
    "countsScale",
  ];

  type: LayoutType = "row";
  /** Space between neighbors. One number applies to both directions. */
  spacing: number | readonly [x: number, y: number] = 0;
  /** Space at the edges. One number applies to all four sides. */
  padding: number | readonly [left: number, top: number, right: number, bottom: number] = 0;
  /** Alignment of the children while there is space left. */
  alignX: AlignX = "center";
  alignY: AlignY = "middle";
  corner: Corner = "top-left";
  /** Whether a full row or column continues in the next one. A grid always does. */
  wraps = false;
  /** Number of cells in a row of the grid; 0 for as many as fit. */
  columns = 0;
  /**
   * Whether the node takes the length that its children need: along the row, or across the rows if they wrap.
   */
  fits = false;
  /** Whether the node is scaled down while its row of children is too long. */
  shrinks = false;
  /**
   * Whether children take up the space of their scaled size. If so, call `updateLayout` after scaling them.
   */
  countsScale = false;
  private isUpdating = false;

  override onEnable() {
    const { childAdded, childRemoved, childChanged, size } = NodeEvent;
    for (const event of [childAdded, childRemoved, childChanged, size])
      this.node.on(event, this.requestUpdate, this);
    this.requestUpdate();
  }

  override onDisable() {
    this.node.offOwner(this);
    staleLayouts.delete(this);
  }

  /**
   * Requests a new layout at the end of the frame. Needed after changing the layout's own settings. Adding,
   * removing, resizing, reordering, showing or hiding a child requests it, too.
   */
  requestUpdate() {
    if (!this.isUpdating && this.enabledInHierarchy) staleLayouts.add(this);
  }

  /** Arranges the children now, those in nested layouts first. */
  updateLayout() {
    this.isUpdating = true;
    const lines = this.breakLines(
      this.node.children.filter((child) => child.active).map(this.measureItem, this),
    );
    if (this.fits) this.fit(lines);
    this.positionItems(lines);
    if (this.shrinks) this.node.scale = Math.min(1, this.getRoom().along / (lines[0]?.along || 1));
    this.isUpdating = false;
    staleLayouts.delete(this);
  }

  /** Arranges the children now if anything has changed. */
  updateIfChanged() {
    if (staleLayouts.has(this)) this.updateLayout();
  }

  private get isVertical() {
    return this.type === "column";
  }

  private get gap() {
    return typeof this.spacing === "number" ? this.spacing : this.spacing[this.isVertical ? 1 : 0];
  }

  private get lineGap() {
    return typeof this.spacing === "number" ? this.spacing : this.spacing[this.isVertical ? 0 : 1];
  }

  private get paddings() {
    const { padding } = this;
    return typeof padding === "number" ? [padding, padding, padding, padding] : padding;
  }

  /** Returns the part of the node's rectangle that the children may fill. */
  private getRoom() {
    const [left, top, right, bottom] = this.paddings;
    const { x, y, width, height } = this.node.box;
    const across = width - left - right;
    const upright = height - top - bottom;
    return {
      left: x + left,
      top: y + height - top,
      along: this.isVertical ? upright : across,
      across: this.isVertical ? across : upright,
    };
  }

  private measureItem(node: Node): Item {
    // Measure texts and nested layouts first, because they may not know their size yet.
    node.getComponent(Label)?.measure();
    node.getComponent(RichText)?.measure();
    const inner = node.getComponent(Layout);
    if (inner && (staleLayouts.has(inner) || !inner.enabledInHierarchy)) inner.updateLayout();
    const width = node.width * (this.countsScale ? Math.abs(node.scaleX) : 1);
    const height = node.height * (this.countsScale ? Math.abs(node.scaleY) : 1);
    return this.isVertical
      ? { node, along: height, across: width, cell: height }
      : { node, along: width, across: height, cell: width };
  }

  private breakLines(items: Item[]): Line[] {
    const isGrid = this.type === "grid";
    const cell = isGrid ? Math.max(...items.map((item) => item.along)) : 0;
    const depth = isGrid ? Math.max(...items.map((item) => item.across)) : 0;
    const maxItems = isGrid && this.columns > 0 ? this.columns : Number.POSITIVE_INFINITY;
    // Tolerate rounding errors, so that the last child stays in a row that it fills exactly.
    const room =
      this.wraps || (isGrid && this.columns === 0) ? this.getRoom().along + 0.01 : Number.POSITIVE_INFINITY;
    const lines: Line[] = [];
    for (const item of items) {
      item.cell = Math.max(item.cell, cell);
      let line = lines.at(-1);
      if (!line || line.items.length >= maxItems || line.along + this.gap + item.cell > room) {
        line = { items: [], along: -this.gap, across: depth };
        lines.push(line);
      }
      line.items.push(item);
      line.along += this.gap + item.cell;
      line.across = Math.max(line.across, item.across);
    }
    return lines;
  }

  private sumAcross(lines: Line[]) {
    return lines.reduce((sum, line) => sum + line.across, Math.max(0, lines.length - 1) * this.lineGap);
  }

  private fit(lines: Line[]) {
    const [left, top, right, bottom] = this.paddings;
    const wraps = this.wraps || this.type === "grid";
    const length = wraps ? this.sumAcross(lines) : (lines[0]?.along ?? 0);
    if (this.isVertical === wraps) this.node.width = length + left + right;
    else this.node.height = length + top + bottom;
  }

  private positionItems(lines: Line[]) {
    const { isVertical, corner } = this;
    const room = this.getRoom();
    const isGrid = this.type === "grid";
    const shareX = ALIGNMENT_SHARES[this.alignX];
    const shareY = ALIGNMENT_SHARES[this.alignY];
    const [shareAlong, shareAcross] = isVertical ? [shareY, shareX] : [shareX, shareY];
    const startsAtRight = corner.endsWith("right");
    const startsAtBottom = corner.startsWith("bottom");
    const [backwards, linesBackwards] = isVertical
      ? [startsAtBottom, startsAtRight]
      : [startsAtRight, startsAtBottom];
    // Align the rows of a grid with each other, even if the last one isn't full.
    const longest = isGrid ? Math.max(...lines.map((line) => line.along)) : 0;
    let across = (room.across - this.sumAcross(lines)) * shareAcross;
    for (const line of linesBackwards ? lines.reverse() : lines) {
      const length = Math.max(line.along, longest);
      const spare = room.along - length;
      // Center a row that is too long for the node, because the node is then scaled down.
      const start = spare * (this.shrinks && spare < 0 ? 0.5 : shareAlong);
      let offset = 0;
      for (const { node, cell, ...item } of line.items) {
        const along = start + (backwards ? length - offset - cell : offset) + (cell - item.along) / 2;
        const beside = across + (line.across - item.across) * (isGrid ? 0.5 : shareAcross);
        if (isVertical) positionNode(node, room.left + beside, room.top - along, item.across, item.along);
        else positionNode(node, room.left + along, room.top - beside, item.along, item.across);
        offset += cell + this.gap;
      }
      across += line.across + this.lineGap;
    }
  }
}

/** Positions a node by its upper left corner. */
function positionNode(node: Node, left: number, top: number, width: number, height: number) {
  const anchorX = node.scaleX < 0 ? 1 - node.anchorX : node.anchorX;
  const anchorY = node.scaleY < 0 ? 1 - node.anchorY : node.anchorY;
  node.setPosition(left + anchorX * width, top - (1 - anchorY) * height);
}

game.onFrameEnd(() => {
  // Repeat this, because one layout may change the space of another. Layouts that still change after the last
  // round wait for the next frame.
  for (let round = 0; round < 5 && staleLayouts.size > 0; round++)
    for (const layout of [...staleLayouts]) if (staleLayouts.has(layout)) layout.updateLayout();
});
