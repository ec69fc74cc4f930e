import { component } from "#engine/component";
import { CommonTableCell } from "#scripts/global/common_table_cell";
import { GF } from "#scripts/global/global_functions";
import { ProductCard } from "#scripts/shop/product_card";
import type { Product } from "#scripts/shop/shop_data";

/** A product of the event's shelf. */
@component("ten_thousand_draw_shop_item")
export class TenThousandDrawShopItem extends CommonTableCell {
  override updateView(_index: number, product: Product) {
    const card = GF.addScriptComponent(this.node, ProductCard);
    // No page of the shop is there to show it.
    card.showsRewards = true;
    card.showProduct(product);
  }
}
