import { arrivals } from "#engine/arrivals";
import { component } from "#engine/component";
import { curtain } from "#engine/curtain";
import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { Relax } from "#scripts/client_core/modules/relax";
import { Log } from "#scripts/client_core/reports/log";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { FadeType, TableViewAnimLib } from "./table_view_anim_lib";
import { TableViewCells } from "./table_view_cells";

@regSysConfig("CommonTableView")
class TableViewSettings {
  /** The cells of a cleared list wait, hidden, for the next one. */
  tableViewClearCache = false;
  /** A list that is switched off for fingers stays so when it is shown again. */
  tableViewTouchFix = true;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends TableViewSettings {}
}

/** One cell of a build, by its turn. */
interface CellTask {
  view: CommonTableView;
  updateId: number;
  turn: number;
}

/** Cells that are made in one frame, when the settings name no number. */
const CELLS_A_FRAME = 5;
/** Seconds between the last entrance and the first touch. */
const REST = 0.05;

const cellTasks = Relax.getRelax("TableViewRelax", runTask, CELLS_A_FRAME, true);

function runTask({ view, updateId, turn }: CellTask) {
  if (!view.isValid || !view.isValidUpdate(updateId)) return false;
  view.makeCell(turn);
  return true;
}

/** One count for all lists. */
let lastUpdateId = 0;

/**
 * A list of any length with little more than a screenful of cells: those that leave the view at one end come back
 * at the other, with the entries that are due there.
 */
@component("common_table_view")
export class CommonTableView extends TableViewCells {
  static override readonly values = [
    ...TableViewCells.values,
    "showImmediately",
    "fadeType",
    "aniInterval",
    "aniDuration",
  ];

  /** Makes all cells in one frame, which takes its time. */
  showImmediately = false;
  fadeType = FadeType.none;
  /** Seconds between the entrances of two neighbours. */
  aniInterval = 0.1;
  aniDuration = 0.15;
  /** The screen that holds the list; its node binding tells. */
  ownerClassName: string | undefined = undefined;
  itemInitCompleted = false;
  /** An entry or a scroll offset that is wanted as soon as the cells are there. */
  jumpIndex = -1;
  jumpPos: Point | undefined = undefined;
  _updateId = 0;
  private jumpFurther = 0;
  /** The list was never shown. */
  private onshowFlag = true;
  private animates = false;
  /** When the last entrance ends; -1 when there is none. */
  private animDuration = -1;
  private readonlyTouchEnable = false;
  private reusable: Node[] = [];
  private cellCount = 0;

  /** For those who ask the list for its scroll view. */
  get scrollView() {
    return this;
  }

  setCellItemPrefab(prefab: Prefab) {
    this.cellItemPrefab = prefab;
  }

  // Building

  createCellListByData(list: readonly unknown[] | undefined, keepPos = false) {
    this.initCellDataList(list);
    this.createCellList(keepPos);
  }

  /** Shows other entries: from the start, or where the player is. */
  createCellList(keepPos = false) {
    if (!keepPos || !this.itemInitCompleted || !this.hasKnownCells) return this.buildCells(keepPos);
    this.fitContent(this.entryCount);
    arrivals.expect(this, this.node);
    this.scheduleOnce(this.renewCells);
  }

  /** Cells that stand get the new entries, and a scroll goes on. Until a finger has lifted, its row stays its row. */
  private renewCells() {
    if (this.isPressed) return this.scheduleOnce(this.renewCells);
    arrivals.end(this);
    if (this.hasAllCells) this.refreshCells();
    else this.buildCells(true);
  }

  /** The prefab is still the one that they were made from. */
  private get hasKnownCells() {
    return this.cellItemList.every(({ $tableCellCompName: builtAs }) => builtAs === this.cellName);
  }

  private get hasAllCells() {
    return this.cellItemList.length >= Math.min(this.screenful, this.entryCount);
  }

  /** Makes the cells anew, a few in each frame. Until they are there no finger moves the list. */
  private buildCells(keepPos: boolean) {
    this.jumpPos = keepPos ? this.getScrollOffset() : undefined;
    if (!this.content || !this.cellDatalist) return;
    this.animates = this.onshowFlag && TableViewAnimLib.isOpen();
    this.onshowFlag = false;
    this.beginUpdate();
    if (!keepPos) this.scrollToOffset({ x: 0, y: 0 });
    this.reusable = [...this.content.children];
    this.fitContent(this.entryCount);
    this.lastContentPosition = this.offset;
    this.setTouchEnable(false);
    this.readonlyTouchEnable = true;
    arrivals.expect(this, this.node);
    // By then the list is as long as this screen makes it.
    this.scheduleOnce(this.beginCells);
  }

  /** Drops all cells and goes back to the start. */
  clearCellList() {
    this.beginUpdate();
    this.scrollToOffset({ x: 0, y: 0 });
    if (!SystemInfo.tableViewClearCache) this.content?.destroyAllChildren();
    else for (const cell of this.content?.children ?? []) cell.active = false;
  }

  isValidUpdate(updateId: number) {
    return updateId === this._updateId;
  }

  isItemInitCompleted() {
    return this.itemInitCompleted;
  }

  /** What was begun before is no longer wanted. */
  private beginUpdate() {
    this.cellItemList = [];
    this.unscheduleAll();
    arrivals.end(this);
    this._updateId = ++lastUpdateId;
    this.itemInitCompleted = false;
    this.animDuration = -1;
    this.stop();
  }

  private beginCells() {
    arrivals.end(this);
    const { reusable, _updateId: updateId } = this;
    if (!this.cellItemPrefab) Log.e(this._TAG, "no cellItemPrefab:", this.node.path);
    const wanted = this.cellItemPrefab ? this.entryCount : 0;
    this.cellCount = Math.min(wanted, Math.max(this.screenful, reusable.length));
    for (const spare of reusable.slice(this.cellCount)) spare.active = false;
    for (let turn = 0; turn < this.cellCount; turn++) {
      if (this.showImmediately || curtain.isInHaste) this.makeCell(turn);
      else cellTasks.addTask({ view: this, updateId, turn });
    }
    if (this.cellCount === 0) this.endBuild();
  }

  /** @internal */
  makeCell(turn: number) {
    const cell = this.takeCell(turn);
    this.cellItemList.push(cell);
    // Where the list keeps its position, its cells come to the player and not to its start.
    this.bindCell(cell, this.indexForwards(turn, this.cellCount, this.entryCount));
    if (this.animates) this.animateCell(cell, turn);
    if (turn < this.cellCount - 1) return;
    if (this.animDuration > 0) this.scheduleOnce(this.endBuild, this.animDuration + REST);
    else this.endBuild();
  }

  /** The node that was here before, or a new one. */
  private takeCell(turn: number): Node {
    const known = this.reusable[turn];
    const builtAs = known?.$tableCellCompName ?? this.cellName;
    if (known?.isValid && builtAs === this.cellName) return known;
    if (known) Log.d(this._TAG, "cellItemPrefab changed:", builtAs, this.cellName);
    known?.destroy();
    const cell = UIUtils.instantiate(this.cellItemPrefab as Prefab);
    this.content?.addChild(cell);
    return cell;
  }

  private animateCell(cell: Node, turn: number) {
    const { fadeTypeKeys } = TableViewAnimLib;
    const crossing = turn % 2 === 0 ? FadeType.right : FadeType.left;
    const wanted = fadeTypeKeys[this.fadeType === FadeType.cross ? crossing : this.fadeType];
    const key = TableViewAnimLib.getActionId(this.ownerClassName, wanted);
    if (key === "none") return;
    const delay = this.aniInterval * turn;
    TableViewAnimLib.action(key, cell, { delay, duration: this.aniDuration });
    this.animDuration = Math.max(this.animDuration, delay + this.aniDuration);
  }

  private endBuild() {
    this.readonlyTouchEnable = false;
    this.setTouchEnable(true);
    this.itemInitCompleted = true;
    // The entry that somebody waits for comes with a later list.
    if (this.cellCount === 0) return;
    const { jumpIndex, jumpPos } = this;
    this.jumpIndex = -1;
    this.jumpPos = undefined;
    if (jumpIndex >= 0) this.scrollToIndexItem(jumpIndex, this.jumpFurther);
    else if (jumpPos) this.scrollToPosition(jumpPos);
    else this.updateContentView();
  }

  refreshCellList() {
    if (!this.itemInitCompleted) Log.e(this._TAG, "-------- cellItem 未初始化完成!");
    this.refreshCells();
  }

  // Scrolling

  /** Goes to where an entry is the first one in the view. */
  scrollToIndexItem(index: number, further = 0) {
    if (!this.isValid) return;
    if (!this.itemInitCompleted) {
      this.jumpIndex = index;
      this.jumpFurther = further;
      this.jumpPos = undefined;
      return;
    }
    const offset = this.offsetOf(index);
    this.scrollToOffset(this.vertical ? { y: offset + further } : { x: offset });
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

  /** Fixed while the cells are made. */
  setTouchEnable(on: boolean) {
    if (!this.readonlyTouchEnable) this.locked = !on;
  }

  override onEnable() {
    super.onEnable();
    if (!SystemInfo.tableViewTouchFix) this.locked = false;
  }

  /** In the frame of the move itself: a fast list would show a gap until the next one. */
  override lateUpdate() {
    if (this.itemInitCompleted && this.hasMoved) this.updateContentView();
  }

  /** A view that gets longer, on a phone that was turned, may need more cells. */
  protected override resized() {
    super.resized();
    if (!this.itemInitCompleted) return;
    if (this.hasAllCells) this.updateContentView();
    else this.createCellList(true);
  }
}
