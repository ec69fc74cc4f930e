import { type Component, type ComponentName, component } from "#engine/component";
import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import { pendingLoads } from "#engine/pending_loads";
import type { Prefab } from "#engine/prefab";
import { screenReveal } from "#engine/screen_reveal";
import { ScrollView } from "#engine/widgets/scroll_view";
import { reportException } from "#scripts/client_core/events/notifier";
import { Relax } from "#scripts/client_core/modules/relax";
import { Log } from "#scripts/client_core/reports/log";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { FadeType, TableViewAnimLib } from "./table_view_anim_lib";

@regSysConfig("CommonTableView")
class TableViewSettings {
  /** Whether a cleared list hides its cells and keeps them for the next entries. */
  tableViewClearCache = false;
  /** Whether a list that can't be scrolled stays so when it is shown again. */
  tableViewTouchFix = true;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends TableViewSettings {}
}

declare module "#engine/node" {
  interface Node {
    /** Index of the entry that a cell shows. */
    cellID?: number;
    $tableCellCompName?: string;
  }
}

/** Component that shows an entry of a list. */
interface TableCell extends Component {
  updateView(index: number, data: unknown, view: CommonTableView): void;
}

/** Task that creates one cell. `index` is its position among the cells. */
interface CellTask {
  view: CommonTableView;
  updateId: number;
  index: number;
}

/** Default number of cells created per frame. */
const CELLS_PER_FRAME = 5;
/** Seconds between the last cell animation and the first accepted touch. */
const TOUCH_DELAY_SECONDS = 0.05;

const cellTasks = Relax.getRelax("TableViewRelax", runTask, CELLS_PER_FRAME, true);

function runTask({ view, updateId, index }: CellTask) {
  if (!view.isValid || !view.isValidUpdate(updateId)) return false;
  view.createCell(index);
  return true;
}

/** Number of the latest update in any list. */
let lastUpdateId = 0;

/**
 * A list of any length that needs only a few more cells than the view can show. A cell that leaves the view
 * at one end is reused at the other, for the next entry there.
 */
@component("common_table_view")
export class CommonTableView extends ScrollView {
  static override readonly values = [
    ...ScrollView.values,
    "cellItemPrefab",
    "PaddingUp",
    "PaddingDown",
    "spacing",
    "extraCellNum",
    "cellCompName",
    "showImmediately",
    "fadeType",
    "aniInterval",
    "aniDuration",
  ];

  readonly _TAG = "CommonTableView";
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
  /** Registered name of the cells' component. Default: the name of their prefab. */
  cellCompName: ComponentName | "" = "";
  /** Whether all cells are created in a single frame, which may take long. */
  showImmediately = false;
  fadeType = FadeType.none;
  /** Seconds between the animations of two neighboring cells. */
  aniInterval = 0.1;
  aniDuration = 0.15;
  /** Name of the screen that contains the list. Set by the node binding. */
  ownerClassName: string | undefined = undefined;

  cellDatalist: readonly unknown[] | undefined = undefined;
  private _params: unknown = undefined;
  /** Cells in the order of their creation. */
  cellItemList: Node[] = [];
  private reusable: Node[] = [];
  private cellCount = 0;
  itemInitCompleted = false;
  _updateId = 0;
  /** Entry to scroll to once the cells exist; -1 for none. */
  jumpIndex = -1;
  /** Offset to scroll to once the cells exist. */
  jumpPos: Point | undefined = undefined;
  private jumpExtraOffset = 0;
  /** Offset at the last update. The direction of the movement decides where cells are needed. */
  private lastContentPosition = 0;
  /** Whether the list has never been shown. */
  private onshowFlag = true;
  private isAnimated = false;
  /** Seconds until the last cell animation ends; -1 if there is none. */
  private animDuration = -1;
  /** Whether `setTouchEnable` is ignored, because the cells are being created. */
  private readonlyTouchEnable = false;

  /** The list itself, for callers that expect it to have a separate scroll view. */
  get scrollView() {
    return this;
  }

  setCellItemPrefab(prefab: Prefab) {
    this.cellItemPrefab = prefab;
  }

  // Entries

  initCellDataList(list: readonly unknown[] | undefined, cellCompName?: ComponentName) {
    this.cellDatalist = list;
    if (cellCompName) this.cellCompName = cellCompName;
  }

  getCellDatalist() {
    return this.cellDatalist;
  }

  private get entryCount() {
    return this.cellDatalist?.length ?? 0;
  }

  /** Sets a value that the cells can read from the list. */
  setParams(value: unknown) {
    this._params = value;
  }

  getParams() {
    return this._params;
  }

  // Building

  createCellListByData(list: readonly unknown[] | undefined, keepsScrollPosition = false) {
    this.initCellDataList(list);
    this.createCellList(keepsScrollPosition);
  }

  /** Shows the current entries, by default from the start of the list. */
  createCellList(keepsScrollPosition = false) {
    if (!keepsScrollPosition || !this.itemInitCompleted || !this.areCellsCurrent)
      return this.buildCells(keepsScrollPosition);
    this.fitContent();
    pendingLoads.add(this, this.node);
    this.scheduleOnce(this.refreshWhenReleased);
  }

  /**
   * Shows the new entries. If there are enough cells, a scroll continues, otherwise all cells are built
   * again. Waits while a row is touched, so that the tap can't hit another entry.
   */
  private refreshWhenReleased() {
    if (this.isPressed) return this.scheduleOnce(this.refreshWhenReleased);
    pendingLoads.remove(this);
    if (this.hasAllCells) this.refreshCells();
    else this.buildCells(true);
  }

  /** Whether all existing cells were made for the current component. */
  private get areCellsCurrent() {
    return this.cellItemList.every(({ $tableCellCompName }) => $tableCellCompName === this.cellName);
  }

  private get hasAllCells() {
    return this.cellItemList.length >= Math.min(this.cellsNeeded, this.entryCount);
  }

  /**
   * Assigns the entries to the cells again, and creates missing cells: a few per frame, or all at once while
   * a screen is opening or with `showImmediately`. The list can't be scrolled in the meantime.
   */
  private buildCells(keepsScrollPosition: boolean) {
    this.jumpPos = keepsScrollPosition ? this.getScrollOffset() : undefined;
    if (!this.content || !this.cellDatalist) return;
    this.isAnimated = this.onshowFlag && TableViewAnimLib.isOpen();
    this.onshowFlag = false;
    this.beginUpdate();
    if (!keepsScrollPosition) this.scrollToOffset({ x: 0, y: 0 });
    this.reusable = [...this.content.children];
    this.fitContent();
    this.lastContentPosition = this.offset;
    this.setTouchEnable(false);
    this.readonlyTouchEnable = true;
    pendingLoads.add(this, this.node);
    // Wait for the next frame, because the list isn't resized for this screen until then.
    this.scheduleOnce(this.beginCells);
  }

  /** Cancels everything that is still in progress, and begins a new update. */
  private beginUpdate() {
    this.cellItemList = [];
    this.unscheduleAll();
    pendingLoads.remove(this);
    this._updateId = ++lastUpdateId;
    this.itemInitCompleted = false;
    this.animDuration = -1;
    this.stop();
  }

  isValidUpdate(updateId: number) {
    return updateId === this._updateId;
  }

  private beginCells() {
    pendingLoads.remove(this);
    const { reusable, _updateId: updateId } = this;
    if (!this.cellItemPrefab) Log.e(this._TAG, "no cellItemPrefab:", this.node.path);
    const maxCellCount = this.cellItemPrefab ? this.entryCount : 0;
    this.cellCount = Math.min(maxCellCount, Math.max(this.cellsNeeded, reusable.length));
    for (const spare of reusable.slice(this.cellCount)) spare.active = false;
    for (let index = 0; index < this.cellCount; index++) {
      if (this.showImmediately || screenReveal.isWaiting) this.createCell(index);
      else cellTasks.addTask({ view: this, updateId, index });
    }
    if (this.cellCount === 0) this.endBuild();
  }

  /** @internal */
  createCell(index: number) {
    const cell = this.takeCell(index);
    this.cellItemList.push(cell);
    // Begin with the entries at the scroll position, because the list may have kept it.
    this.bindCell(cell, this.getIndexForwards(index, this.cellCount));
    if (this.isAnimated) this.animateCell(cell, index);
    if (index < this.cellCount - 1) return;
    if (this.animDuration > 0) this.scheduleOnce(this.endBuild, this.animDuration + TOUCH_DELAY_SECONDS);
    else this.endBuild();
  }

  /** Returns the existing cell at this position, or a new one. */
  private takeCell(index: number): Node {
    const existingCell = this.reusable[index];
    const builtAs = existingCell?.$tableCellCompName ?? this.cellName;
    if (existingCell?.isValid && builtAs === this.cellName) return existingCell;
    if (existingCell) Log.d(this._TAG, "cellItemPrefab changed:", builtAs, this.cellName);
    existingCell?.destroy();
    const cell = UIUtils.instantiate(this.cellItemPrefab as Prefab);
    this.content?.addChild(cell);
    return cell;
  }

  private animateCell(cell: Node, index: number) {
    const { fadeTypeKeys } = TableViewAnimLib;
    const crossing = index % 2 === 0 ? FadeType.right : FadeType.left;
    const fadeKey = fadeTypeKeys[this.fadeType === FadeType.cross ? crossing : this.fadeType];
    const key = TableViewAnimLib.getActionId(this.ownerClassName, fadeKey);
    if (key === "none") return;
    const delay = this.aniInterval * index;
    TableViewAnimLib.action(key, cell, { delay, duration: this.aniDuration });
    this.animDuration = Math.max(this.animDuration, delay + this.aniDuration);
  }

  private endBuild() {
    this.readonlyTouchEnable = false;
    this.setTouchEnable(true);
    this.itemInitCompleted = true;
    // Keep `jumpIndex` while the list is empty, so that it applies once there are entries.
    if (this.cellCount === 0) return;
    const { jumpIndex, jumpPos } = this;
    this.jumpIndex = -1;
    this.jumpPos = undefined;
    if (jumpIndex >= 0) this.scrollToIndexItem(jumpIndex, this.jumpExtraOffset);
    else if (jumpPos) this.scrollToPosition(jumpPos);
    else this.updateContentView();
  }

  isItemInitCompleted() {
    return this.itemInitCompleted;
  }

  /** Removes all cells, or hides them with `tableViewClearCache`, and scrolls to the start. */
  clearCellList() {
    this.beginUpdate();
    this.scrollToOffset({ x: 0, y: 0 });
    if (!SystemInfo.tableViewClearCache) this.content?.destroyAllChildren();
    else for (const cell of this.content?.children ?? []) cell.active = false;
  }

  // Cells

  /** Name of the cells' component. Most prefabs have the same name. */
  private get cellName() {
    return this.cellCompName || (this.cellItemPrefab?.data.name as ComponentName);
  }

  /** Assigns an index to a cell, moves it there and shows the entry. Without an entry, the cell is hidden. */
  private bindCell(cell: Node, index: number) {
    cell.cellID = index;
    cell.active = index < this.entryCount;
    this.positionCell(cell, index);
    if (!cell.active) return;
    cell.$tableCellCompName = this.cellName;
    try {
      const component = UIUtils.addScriptComponent(cell, this.cellName) as TableCell;
      component.updateView?.(index, this.cellDatalist?.[index], this);
    } catch (error) {
      // Continue, because the other cells are still needed and the list must remain usable.
      reportException(this._TAG, this.cellName, error);
    }
  }

  /** Shows the entries again, in their current state. */
  refreshCells() {
    for (const cell of this.cellItemList) if (cell.isValid) this.bindCell(cell, cell.cellID ?? 0);
  }

  refreshCellList() {
    if (!this.itemInitCompleted) Log.e(this._TAG, "-------- cellItem 未初始化完成!");
    this.refreshCells();
  }

  getVisibleCellList(): TableCell[] {
    const visibleCells = this.content?.children.filter((cell) => cell.active) ?? [];
    return visibleCells.flatMap((cell) => cell.getComponent<TableCell>(this.cellName) ?? []);
  }

  // Scrolling

  /**
   * Scrolls until an entry is the first one in the view. A vertical list scrolls `extraOffset` units further.
   * If the cells are still being created, the list scrolls once they exist.
   */
  scrollToIndexItem(index: number, extraOffset = 0) {
    if (!this.isValid) return;
    if (!this.itemInitCompleted) {
      this.jumpIndex = index;
      this.jumpExtraOffset = extraOffset;
      this.jumpPos = undefined;
      return;
    }
    const offset = this.getEntryOffset(index);
    this.scrollToOffset(this.vertical ? { y: offset + extraOffset } : { x: offset });
    this.updateContentView();
  }

  scrollToPosition(offset: Point) {
    if (!this.itemInitCompleted) {
      this.jumpPos = offset;
      this.jumpIndex = -1;
      return;
    }
    this.scrollToOffset(offset);
    this.updateContentView();
  }

  /** Enables or disables scrolling. Has no effect while the cells are being created. */
  setTouchEnable(on: boolean) {
    if (!this.readonlyTouchEnable) this.locked = !on;
  }

  override onEnable() {
    super.onEnable();
    if (!SystemInfo.tableViewTouchFix) this.locked = false;
  }

  /** Runs in the same frame as the movement. Otherwise a fast list would show a gap for one frame. */
  override lateUpdate() {
    if (this.itemInitCompleted && this.hasMoved) this.updateContentView();
  }

  private get hasMoved() {
    return this.offset !== this.lastContentPosition;
  }

  /** Creates more cells if the view has become longer, for example because the phone was rotated. */
  protected override onResized() {
    super.onResized();
    if (!this.itemInitCompleted) return;
    if (this.hasAllCells) this.updateContentView();
    else this.createCellList(true);
  }

  /** Moves the cells that have left the view to the entries that come into view. */
  updateContentView() {
    const { offset, cellItemList: cells } = this;
    const movesForwards = offset >= this.lastContentPosition;
    this.lastContentPosition = offset;
    for (const cell of cells) {
      if (!cell.isValid || cell.parent !== this.content) continue;
      TableViewAnimLib.stop(cell);
      const index = cell.cellID ?? 0;
      const next = movesForwards
        ? this.getIndexForwards(index, cells.length)
        : this.getIndexBackwards(index, cells.length);
      if (next !== index) this.bindCell(cell, next);
    }
  }

  /**
   * Returns the index that a cell takes over when the list scrolls towards its end. A cell only moves once it
   * has left the view. It then skips all other cells in one go, so that their order is kept.
   */
  private getIndexForwards(index: number, cellCount: number) {
    const passed = this.offset - this.getCellStart(index) - this.cellLength;
    if (passed < 0) return index;
    const jumps = Math.floor(passed / (cellCount * this.step)) + 1;
    const maxJumps = Math.max(0, Math.floor((this.entryCount - 1 - index) / cellCount));
    return index + cellCount * Math.min(jumps, maxJumps);
  }

  /**
   * Returns the index that a cell takes over when the list scrolls towards its start, like `getIndexForwards`.
   */
  private getIndexBackwards(index: number, cellCount: number) {
    const ahead = this.getCellStart(index) - this.offset - this.viewLength;
    if (ahead < 0) return index;
    const jumps = Math.floor(ahead / (cellCount * this.step)) + 1;
    return index - cellCount * Math.min(jumps, Math.floor(index / cellCount));
  }

  // Sizes and positions along the scrolling direction

  get cellItemTempSize() {
    const { width = 0, height = 0, scaleX = 1, scaleY = 1 } = this.cellItemPrefab?.data ?? {};
    return { width: width * scaleX, height: height * scaleY };
  }

  private get cellLength() {
    const { width, height } = this.cellItemTempSize;
    return this.vertical ? height : width;
  }

  /** Distance from one cell to the next. */
  private get step() {
    return this.cellLength + this.spacing;
  }

  private get viewLength() {
    const { width, height } = this.viewSize;
    return this.vertical ? height : width;
  }

  /** Number of cells needed for a list that is longer than its view. */
  private get cellsNeeded() {
    return Math.ceil(this.viewLength / this.step) + this.extraCellNum;
  }

  /** How far the list has scrolled from the start of its content. */
  private get offset() {
    return this.vertical ? this.y.offset : this.x.offset;
  }

  /** Returns the scroll offset at which an entry is the first one in the view. */
  private getEntryOffset(index: number) {
    return this.PaddingUp + index * this.step;
  }

  private getCellStart(index: number) {
    return this.getEntryOffset(index) + this.spacing;
  }

  private fitContent() {
    const { content } = this;
    if (!content) return;
    const length = this.entryCount * this.step + this.PaddingUp + this.PaddingDown;
    content.setAnchor(this.vertical ? content.anchorX : 0, this.vertical ? 1 : content.anchorY);
    if (this.vertical) content.height = length;
    else content.width = length;
  }

  private positionCell(cell: Node, index: number) {
    const start = this.getCellStart(index);
    const { width, height } = this.cellItemTempSize;
    if (this.vertical) cell.y = -start - height * (1 - cell.anchorY);
    else cell.x = start + width * cell.anchorX;
  }
}
