import { component } from "#engine/component";
import { ProductCell } from "#scripts/commons/shop/product_cell";

/** A product in the event's shop. */
@component("ten_thousand_draw_shop_item")
export class TenThousandDrawShopItem extends ProductCell {}
