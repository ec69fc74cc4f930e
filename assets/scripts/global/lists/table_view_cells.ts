import type { Component, ComponentName } from "#engine/component";
import type { Node } from "#engine/node";
import { reportException } from "#scripts/client_core/events/notifier";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import type { CommonTableView } from "./common_table_view";
import { TableViewAnimLib } from "./table_view_anim_lib";
import { TableViewLayout } from "./table_view_layout";

declare module "#engine/node" {
  interface Node {
    /** The index of the entry that a cell shows. */
    cellID?: number;
    $tableCellCompName?: string;
  }
}

/** What shows an entry of a list. */
export interface TableCell extends Component {
  updateView(index: number, data: unknown, view: CommonTableView): void;
}

/** Brings the entries of a list and its few cells together. */
export class TableViewCells extends TableViewLayout {
  static override readonly values = [...TableViewLayout.values, "cellCompName"];

  readonly _TAG = "CommonTableView";
  /** Registered name of the cells' component; left out, it is the name of their prefab. */
  cellCompName: ComponentName | "" = "";
  cellDatalist: readonly unknown[] | undefined = undefined;
  /** In the order in which they were made. */
  cellItemList: Node[] = [];
  private _params: unknown = undefined;
  /** From where the list moves on; which way tells which cells come next. */
  protected lastContentPosition = 0;

  initCellDataList(list: readonly unknown[] | undefined, cellCompName?: ComponentName) {
    this.cellDatalist = list;
    if (cellCompName) this.cellCompName = cellCompName;
  }

  getCellDatalist() {
    return this.cellDatalist;
  }

  /** A value that the cells can ask the list for. */
  setParams(value: unknown) {
    this._params = value;
  }

  getParams() {
    return this._params;
  }

  /** Shows the entries anew, as they are now. */
  refreshCells() {
    for (const cell of this.cellItemList) if (cell.isValid) this.bindCell(cell, cell.cellID ?? 0);
  }

  getVisibleCellList(): TableCell[] {
    const shown = this.content?.children.filter((cell) => cell.active) ?? [];
    return shown.flatMap((cell) => cell.getComponent<TableCell>(this.cellName) ?? []);
  }

  /** Brings the cells that left the view to where the next ones are due. */
  updateContentView() {
    const { offset, cellItemList: cells } = this;
    const forwards = offset >= this.lastContentPosition;
    this.lastContentPosition = offset;
    for (const cell of cells) {
      if (!cell.isValid || cell.parent !== this.content) continue;
      TableViewAnimLib.stop(cell);
      const index = cell.cellID ?? 0;
      const next = forwards
        ? this.indexForwards(index, cells.length, this.entryCount)
        : this.indexBackwards(index, cells.length);
      if (next !== index) this.bindCell(cell, next);
    }
  }

  protected get entryCount() {
    return this.cellDatalist?.length ?? 0;
  }

  /** Most cells bear the name of their component. */
  protected get cellName() {
    return this.cellCompName || (this.cellItemPrefab?.data.name as ComponentName);
  }

  protected get hasMoved() {
    return this.offset !== this.lastContentPosition;
  }

  /** Lets a cell show the entry of an index, at its place. There may be none any more. */
  protected bindCell(cell: Node, index: number) {
    cell.cellID = index;
    cell.active = index < this.entryCount;
    this.placeCell(cell, index);
    if (!cell.active) return;
    cell.$tableCellCompName = this.cellName;
    try {
      const shown = UIUtils.addScriptComponent(cell, this.cellName) as TableCell;
      shown.updateView?.(index, this.cellDatalist?.[index], this as unknown as CommonTableView);
    } catch (error) {
      // The others have to come all the same, and the list has to move again.
      reportException(this._TAG, this.cellName, error);
    }
  }
}
