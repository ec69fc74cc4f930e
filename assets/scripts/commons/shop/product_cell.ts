import { GF } from "#scripts/global/definitions/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { ProductCard } from "./product_card";
import type { Product } from "./shop_data";

/** A product in a list outside of the shop. */
export class ProductCell extends CommonTableCell {
  override updateView(_index: number, product: Product) {
    GF.addScriptComponent(this.node, ProductCard).showProduct(product);
  }
}
