import { type Component, type ComponentName, component } from "#engine/component";
import type { Prefab } from "#engine/prefab";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { Log } from "#scripts/client_core/reports/log";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";
import type { CommonTableView } from "./common_table_view";

interface CellItem extends Component {
  initData(entry: unknown): void;
}

/**
 * Base of list cells. A cell that shows a row of several entries only has to specify the component of its
 * items.
 */
@component("common_table_cell")
export class CommonTableCell extends BaseComponent {
  /** Registered name of the items' component. Its class contains the path of the prefab. */
  readonly item_name: ComponentName | undefined = undefined;
  private shownRow: readonly unknown[] = [];
  private readonly shownItems: CellItem[] = [];
  private itemPrefab: Prefab | undefined = undefined;
  /** Whether the items still have to be filled, because they loaded while the cell was hidden. */
  private needsUpdate = false;

  override onEnable() {
    super.onEnable();
    if (this.needsUpdate) this.showItems();
  }

  updateView(_index: number, data: unknown, _view: CommonTableView) {
    if (!this.item_name || !Array.isArray(data)) return;
    this.shownRow = data;
    const { resPath = "" } = UIUtils.toNameClass(this.item_name).viewClass ?? {};
    this.itemPrefab ??= AssetsLoader.getRes(resPath, "prefab");
    if (this.itemPrefab) this.showItems();
    else this.loadItems(resPath);
  }

  /** Parent of the items: the child "content", or the cell itself. */
  private get itemHolder() {
    return this.node.getChildByName("content") ?? this.node;
  }

  private loadItems(resPath: string) {
    AssetsLoader.loadPrefab(
      resPath,
      this.safeCall((error?: Error, prefab?: Prefab) => {
        if (!prefab) return Log.e(this._TAG, "no prefab for", this.item_name, error);
        this.itemPrefab = prefab;
        // Show the current row, which may be another one by now.
        if (this.node.activeInHierarchy) this.showItems();
        else this.needsUpdate = true;
      }),
    );
  }

  private showItems() {
    this.needsUpdate = false;
    for (const [index, entry] of this.shownRow.entries()) {
      this.shownItems[index] ??= this.createItem(this.itemPrefab as Prefab);
      this.shownItems[index].node.active = true;
      this.shownItems[index].initData(entry);
    }
    for (const spare of this.shownItems.slice(this.shownRow.length)) spare.node.active = false;
  }

  private createItem(prefab: Prefab) {
    const node = UIUtils.instantiate(prefab, this.item_name);
    this.itemHolder.addChild(node);
    return node.getComponent(this.item_name as ComponentName) as CellItem;
  }
}
