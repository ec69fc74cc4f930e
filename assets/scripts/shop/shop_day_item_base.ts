import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** Base class for a cell in a list with several kinds of cells. */
export class ShopDayItemBase<Data = unknown> extends BaseComponent {
  /** Height of the cell in the list. */
  numH = 200;

  /** Called by the list with the data that the page provides for this cell. */
  initData(_record: { itemData: Data }) {}
}
