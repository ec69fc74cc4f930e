import { component } from "#engine/component";
import { ProductCell } from "#scripts/commons/shop/product_cell";

@component("activity_shop_item")
export class ActivityShopItem extends ProductCell {}
