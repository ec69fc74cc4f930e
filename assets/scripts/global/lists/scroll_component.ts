import { type Component, type ComponentName, component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import { ScrollView } from "#engine/widgets/scroll_view";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";

/** How the cells of one kind are made. */
export interface CellKind {
  itemPrefab: Prefab | Node;
  /** Registered name of the cells' component. */
  itemScript: ComponentName;
}

interface MixedCell extends Component {
  initData?(record: { itemData: unknown }): void;
  /** The cell's height in the list; the node's own when left out. */
  numH?: number;
}

/** Stacks cells of several kinds in the scroll view on its node. */
@component("scroll_component")
export class ScrollComponent extends BaseComponent {
  /** The kinds of cells by number; the screen sets them. */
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

  /** Adds a cell behind the others. */
  createCellOne(data: unknown, kind: number) {
    const known = this.prefabDic[kind];
    if (!known || !this.scroll?.content) return;
    const node = UIUtils.instantiate(known.itemPrefab);
    this.scroll.content.addChild(node);
    const cell = UIUtils.addScriptComponent(node, known.itemScript) as MixedCell;
    this.cells.push(cell);
    cell.initData?.({ itemData: data });
    this.layOut();
  }

  /** All cells are there. Those that grew meanwhile get their room. */
  createCellAll() {
    this.layOut();
  }

  /** Goes to where a cell begins. */
  moveToIndex(index: number) {
    const before = this.cells.slice(0, index);
    this.scroll?.scrollToOffset({ y: before.reduce((sum, cell) => sum + heightOf(cell), 0) });
  }

  private layOut() {
    const content = this.scroll?.content;
    if (!content) return;
    content.setAnchor(content.anchorX, 1);
    let top = 0;
    for (const cell of this.cells) {
      const { node } = cell;
      node.y = -top - (1 - node.anchorY) * node.height;
      top += heightOf(cell);
    }
    content.height = top;
  }
}

const heightOf = ({ numH, node }: MixedCell) => numH ?? node.height;
