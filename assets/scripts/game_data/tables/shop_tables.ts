import { ConfigData, groupRows, type Keyed, keyRows } from "./config_data";
import { type ItemCount, parseItems } from "./items";
import type { TableRow } from "./table_rows";

type Goods = TableRow<"StoreConfigData">;
type PassLevel = TableRow<"BattlePassRewardConfigData">;
type Source = TableRow<"ResourceJumpConfigData">;

/** Items for sale in the shop. */
export class StoreConfigData extends ConfigData<Goods> {
  private readonly byProduct = keyRows(this.rows, "productId");
  private readonly stores = groupRows(this.rows, "storeID");

  getCfgByProductId(productId: string): Goods | undefined {
    return this.byProduct[productId];
  }

  getDataByProductId(productId: string, storeId: number | string): Goods | undefined {
    return this.stores[storeId]?.find((row) => row.productId === productId);
  }

  getProductsByStoreId(storeId: number | string): Goods[] {
    return this.stores[storeId] ?? [];
  }
}

export class ExchangeGoodsConfigData extends ConfigData<TableRow<"ExchangeGoodsConfigData">> {
  private readonly items: Keyed<ItemCount[]> = Object.create(null);
  private readonly costs: Keyed<ItemCount | undefined> = Object.create(null);

  getExchangeItems(id: number | string): ItemCount[] {
    this.items[id] ??= parseItems(this.getField(id, "exchangeItems") ?? "");
    return this.items[id];
  }

  getFirstExchangeItem(id: number | string): ItemCount | undefined {
    return this.getExchangeItems(id)[0];
  }

  getCostItem(id: number | string): ItemCount | undefined {
    this.costs[id] ??= parseItems(this.getField(id, "exchangeCost") ?? "")[0];
    return this.costs[id];
  }

  /**
   * Returns the price of one exchange. `discount` is the share of the full price that is left, such as 0.8.
   */
  getPrice(id: number | string, discount: number): number {
    return Math.round((this.getCostItem(id)?.count ?? 0) * discount);
  }

  /** Returns the remaining purchases until the shop is restocked; infinite without a limit. */
  getLeft(id: number | string, bought: number): number {
    const limit = this.getField(id, "limitCount") ?? 0;
    return limit > 0 ? Math.max(0, limit - bought) : Number.POSITIVE_INFINITY;
  }
}

export class BattlePassRewardConfigData extends ConfigData<PassLevel> {
  private readonly passes = groupRows(this.rows, "bp");

  getDataByPId(passId: number | string): PassLevel[] {
    return this.passes[passId] ?? [];
  }
}

/** Screens where players can get an item that they don't have enough of. */
export class ResourceJumpConfigData extends ConfigData<Source> {
  private readonly byItem = keyRows(this.rows, "good_id");

  getCfgByItemId(itemId: number | string): Source | undefined {
    return this.byItem[itemId];
  }
}
