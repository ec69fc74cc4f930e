import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { GuildShopItem, type ShopGoods } from "./guild_shop_item";

/** A row of items in the shop. */
@component("guild_shop_cell")
export class GuildShopCell extends CommonTableCell {
  @ncg({ list: "item[1-3]" }) places: Node[];

  override updateView(_index: number, goods: ShopGoods[]) {
    for (const [index, place] of this.places.entries()) {
      place.active = index < goods.length;
      if (place.active) GF.addScriptComponent(place, GuildShopItem).init(goods[index]);
    }
  }
}
