import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** A cell in a list of cells of several kinds. */
export class ShopDayItemBase<Data = unknown> extends BaseComponent {
  /** What it takes up in the list. */
  numH = 200;

  /** Called by the list, with what the page gave it for this cell. */
  initData(_record: { itemData: Data }) {}
}
