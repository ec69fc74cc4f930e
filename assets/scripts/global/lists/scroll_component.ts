import { type Component, type ComponentName, component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { ScrollView } from "#engine/widgets/scroll_view";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";

/** How to create cells of one kind. */
export interface CellKind {
  itemPrefab: Prefab | Node;
  /** Registered name of the cells' component. */
  itemScript: ComponentName;
}

interface MixedCell extends Component {
  initData?(record: { itemData: unknown }): void;
  /** Height of the cell in the list. Default: the height of its node. */
  numH?: number;
}

/** Stacks cells of different kinds in the scroll view on its node. */
@component("scroll_component")
export class ScrollComponent extends BaseComponent {
  /** Kinds of cells by number. Set by the screen. */
  prefabDic: Record<number, CellKind | undefined> = {};
  private cells: MixedCell[] = [];

  private get scroll() {
    return this.node.getComponent(ScrollView);
  }

  resetData() {
    for (const cell of this.cells) cell.node.destroy();
    this.cells = [];
    this.layOut();
    this.scroll?.scrollToTop();
  }

  /** Adds a cell at the end. */
  createCellOne(data: unknown, kind: number) {
    const cellKind = this.prefabDic[kind];
    if (!cellKind || !this.scroll?.content) return;
    const node = UIUtils.instantiate(cellKind.itemPrefab);
    this.scroll.content.addChild(node);
    const cell = UIUtils.addScriptComponent(node, cellKind.itemScript) as MixedCell;
    this.cells.push(cell);
    cell.initData?.({ itemData: data });
    this.layOut();
  }

  /** Call this once all cells have been added. Makes room for those that have grown since. */
  createCellAll() {
    this.layOut();
  }

  /** Scrolls to the start of a cell. */
  moveToIndex(index: number) {
    const before = this.cells.slice(0, index);
    this.scroll?.scrollToOffset({ y: before.reduce((sum, cell) => sum + getCellHeight(cell), 0) });
  }

  private layOut() {
    const content = this.scroll?.content;
    if (!content) return;
    content.setAnchor(content.anchorX, 1);
    let top = 0;
    for (const cell of this.cells) {
      const { node } = cell;
      node.y = -top - (1 - node.anchorY) * node.height;
      top += getCellHeight(cell);
    }
    content.height = top;
  }
}

const getCellHeight = ({ numH, node }: MixedCell) => numH ?? node.height;
