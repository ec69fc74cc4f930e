import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { ScrollView } from "#engine/widgets/scroll_view";

/**
 * Positions the cells of a list along its scrolling direction. Offsets are measured from the start of the
 * content.
 */
export class TableViewLayout extends ScrollView {
  static override readonly values: readonly string[] = [
    ...ScrollView.values,
    "cellItemPrefab",
    "PaddingUp",
    "PaddingDown",
    "spacing",
    "extraCellNum",
  ];

  override vertical = false;
  override bounceDuration = 0.2;
  cellItemPrefab: Prefab | undefined = undefined;
  /** Space before the first cell, in addition to `spacing`. */
  PaddingUp = 0;
  /** Space after the last cell. */
  PaddingDown = 0;
  spacing = 10;
  /** Number of cells in addition to those that fill the view. */
  extraCellNum = 2;

  get cellItemTempSize() {
    const { width = 0, height = 0, scaleX = 1, scaleY = 1 } = this.cellItemPrefab?.data ?? {};
    return { width: width * scaleX, height: height * scaleY };
  }

  protected get offset() {
    return this.vertical ? this.y.offset : this.x.offset;
  }

  private get cellLength() {
    const { width, height } = this.cellItemTempSize;
    return this.vertical ? height : width;
  }

  private get viewLength() {
    const { width, height } = this.viewSize;
    return this.vertical ? height : width;
  }

  /** Distance from one cell to the next. */
  private get step() {
    return this.cellLength + this.spacing;
  }

  /** Number of cells needed for a list that is longer than its view. */
  protected get cellsNeeded() {
    return Math.ceil(this.viewLength / this.step) + this.extraCellNum;
  }

  protected fitContent(count: number) {
    const { content } = this;
    if (!content) return;
    const length = count * this.step + this.PaddingUp + this.PaddingDown;
    content.setAnchor(this.vertical ? content.anchorX : 0, this.vertical ? 1 : content.anchorY);
    if (this.vertical) content.height = length;
    else content.width = length;
  }

  protected positionCell(cell: Node, index: number) {
    const start = this.getCellStart(index);
    const { width, height } = this.cellItemTempSize;
    if (this.vertical) cell.y = -start - height * (1 - cell.anchorY);
    else cell.x = start + width * cell.anchorX;
  }

  /** Returns the scroll offset at which an entry is the first one in the view. */
  protected getEntryOffset(index: number) {
    return this.PaddingUp + index * this.step;
  }

  private getCellStart(index: number) {
    return this.getEntryOffset(index) + this.spacing;
  }

  /**
   * Returns the index that a cell takes over when the list scrolls towards its end. A cell only moves once it
   * has left the view. It then skips all other cells in one go, so that their order is kept.
   */
  protected getIndexForwards(index: number, cellCount: number, entryCount: number) {
    const passed = this.offset - this.getCellStart(index) - this.cellLength;
    if (passed < 0) return index;
    const jumps = Math.floor(passed / (cellCount * this.step)) + 1;
    return index + cellCount * Math.min(jumps, Math.max(0, Math.floor((entryCount - 1 - index) / cellCount)));
  }

  /**
   * Returns the index that a cell takes over when the list scrolls towards its start, like `getIndexForwards`.
   */
  protected getIndexBackwards(index: number, cellCount: number) {
    const ahead = this.getCellStart(index) - this.offset - this.viewLength;
    if (ahead < 0) return index;
    const jumps = Math.floor(ahead / (cellCount * this.step)) + 1;
    return index - cellCount * Math.min(jumps, Math.floor(index / cellCount));
  }
}
