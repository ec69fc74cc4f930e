import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { itemRow, tilePath } from "#scripts/global/items/item_rows";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";

export interface BoxItem {
  itemId: number;
  count: number;
}

const places = [0, 1, 2];

/** Three items of a box. */
@component("com_box_tip_cell")
export class ComBoxTipCell extends CommonTableCell {
  @ncg({ list: "item[1-3]:but", type: "Sprite" }) frames: Sprite[];
  @ncg({ list: "item[1-3]:but.icon:spr" }) icons: Sprite[];
  @ncg({ list: "item[1-3]:but.count:lab" }) counts: Label[];
  private items: BoxItem[] = [];

  override updateView(_index: number, items: BoxItem[]) {
    this.items = items;
    for (const place of places) this.showItem(place, items[place]);
  }

  private showItem(place: number, item: BoxItem | undefined) {
    this.frames[place].node.active = item !== undefined;
    if (!item) return;
    GF.setTexture(this.frames[place], tilePath(itemRow(item.itemId)?.quality));
    GF.setTexture(this.icons[place], GF.getLocalItemPath(item.itemId));
    this.counts[place].text = item.count > 0 ? `x${Util.formatNumber(item.count)}` : "";
  }

  @ccg(places.map((place) => ({ node: `item${place + 1}:but`, customEventData: place })))
  onClickItem(_touch: unknown, place: number) {
    const node: Node = this.frames[place].node;
    GF.showItemTips(this.items[place]?.itemId, node);
  }
}
