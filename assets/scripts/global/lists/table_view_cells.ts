import type { Component, ComponentName } from "#engine/component";
import type { Node } from "#engine/node";
import { reportException } from "#scripts/client_core/events/notifier";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import type { CommonTableView } from "./common_table_view";
import { TableViewAnimLib } from "./table_view_anim_lib";
import { TableViewLayout } from "./table_view_layout";

declare module "#engine/node" {
  interface Node {
    /** Index of the entry that a cell shows. */
    cellID?: number;
    $tableCellCompName?: string;
  }
}

/** Component that shows an entry of a list. */
export interface TableCell extends Component {
  updateView(index: number, data: unknown, view: CommonTableView): void;
}

/** Assigns the entries of a list to its few cells. */
export class TableViewCells extends TableViewLayout {
  static override readonly values = [...TableViewLayout.values, "cellCompName"];

  readonly _TAG = "CommonTableView";
  /** Registered name of the cells' component. Default: the name of their prefab. */
  cellCompName: ComponentName | "" = "";
  cellDatalist: readonly unknown[] | undefined = undefined;
  /** Cells in the order of their creation. */
  cellItemList: Node[] = [];
  private _params: unknown = undefined;
  /** Offset at the last update. The direction of the movement decides where cells are needed. */
  protected lastContentPosition = 0;

  initCellDataList(list: readonly unknown[] | undefined, cellCompName?: ComponentName) {
    this.cellDatalist = list;
    if (cellCompName) this.cellCompName = cellCompName;
  }

  getCellDatalist() {
    return this.cellDatalist;
  }

  /** Sets a value that the cells can read from the list. */
  setParams(value: unknown) {
    this._params = value;
  }

  getParams() {
    return this._params;
  }

  /** Shows the entries again, in their current state. */
  refreshCells() {
    for (const cell of this.cellItemList) if (cell.isValid) this.bindCell(cell, cell.cellID ?? 0);
  }

  getVisibleCellList(): TableCell[] {
    const visibleCells = this.content?.children.filter((cell) => cell.active) ?? [];
    return visibleCells.flatMap((cell) => cell.getComponent<TableCell>(this.cellName) ?? []);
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
        ? this.getIndexForwards(index, cells.length, this.entryCount)
        : this.getIndexBackwards(index, cells.length);
      if (next !== index) this.bindCell(cell, next);
    }
  }

  protected get entryCount() {
    return this.cellDatalist?.length ?? 0;
  }

  /** Name of the cells' component. Most prefabs have the same name. */
  protected get cellName() {
    return this.cellCompName || (this.cellItemPrefab?.data.name as ComponentName);
  }

  protected get hasMoved() {
    return this.offset !== this.lastContentPosition;
  }

  /** Assigns an index to a cell, moves it there and shows the entry. Without an entry, the cell is hidden. */
  protected bindCell(cell: Node, index: number) {
    cell.cellID = index;
    cell.active = index < this.entryCount;
    this.positionCell(cell, index);
    if (!cell.active) return;
    cell.$tableCellCompName = this.cellName;
    try {
      const component = UIUtils.addScriptComponent(cell, this.cellName) as TableCell;
      component.updateView?.(index, this.cellDatalist?.[index], this as unknown as CommonTableView);
    } catch (error) {
      // Continue, because the other cells are still needed and the list must remain usable.
      reportException(this._TAG, this.cellName, error);
    }
  }
}
