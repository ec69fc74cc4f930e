import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { GuildShopItem, type ShopEntry } from "./guild_shop_item";

/** A row of items in the shop. */
@component("guild_shop_cell")
export class GuildShopCell extends CommonTableCell {
  @ncg({ list: "item[1-3]" }) itemHolders: Node[];

  override updateView(_index: number, items: ShopEntry[]) {
    for (const [index, holder] of this.itemHolders.entries()) {
      holder.active = index < items.length;
      if (holder.active) GF.addScriptComponent(holder, GuildShopItem).init(items[index]);
    }
  }
}
