import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { getItemRow, getTilePath } from "#scripts/global/items/item_rows";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";

export interface BoxItem {
  itemId: number;
  count: number;
}

const ITEM_INDEXES = [0, 1, 2];
/** Counts at or above this number are abbreviated. So prizes of gems are written out, as in the lists of prizes. */
const MIN_ABBREVIATED_COUNT = 100_000;

/** A row of up to three items. */
@component("com_box_tip_cell")
export class ComBoxTipCell extends CommonTableCell {
  @ncg({ list: "item[1-3]:but", type: "Sprite" }) frames: Sprite[];
  @ncg({ list: "item[1-3]:but.icon:spr" }) icons: Sprite[];
  @ncg({ list: "item[1-3]:but.count:lab" }) counts: Label[];
  private items: BoxItem[] = [];

  override updateView(_index: number, items: BoxItem[]) {
    this.items = items;
    for (const index of ITEM_INDEXES) this.showItem(index, items[index]);
  }

  private showItem(index: number, item: BoxItem | undefined) {
    this.frames[index].node.active = item !== undefined;
    if (!item) return;
    GF.setTexture(this.frames[index], getTilePath(getItemRow(item.itemId)?.quality));
    GF.setTexture(this.icons[index], GF.getLocalItemPath(item.itemId));
    this.counts[index].text =
      item.count > 0 ? `x${Util.formatNumber(item.count, MIN_ABBREVIATED_COUNT)}` : "";
  }

  @ccg(ITEM_INDEXES.map((index) => ({ node: `item${index + 1}:but`, customEventData: index })))
  onClickItem(_touch: unknown, index: number) {
    const node: Node = this.frames[index].node;
    GF.showItemTips(this.items[index]?.itemId, node);
  }
}
