import { component } from "#engine/component";
import { drawTitle } from "#scripts/commons/ranks/player_title";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { DecorationItem } from "./decoration_item";

// Each type of decoration has two components: one for a decoration, and one for a row of the list.

@component("head_item")
export class HeadItem extends DecorationItem {
  static readonly resPath = "prefab/settings/head_item";
}

@component("headframe_item")
export class HeadframeItem extends DecorationItem {
  static readonly resPath = "prefab/settings/headframe_item";
}

@component("title_item")
export class TitleItem extends DecorationItem {
  static readonly resPath = "prefab/settings/title_item";

  protected override draw(title: number) {
    drawTitle(this.picture, title);
  }
}

@component("bubble_item")
export class BubbleItem extends DecorationItem {
  static readonly resPath = "prefab/settings/bubble_item";
}

@component("head_item_cell")
export class HeadItemCell extends CommonTableCell {
  override readonly item_name = "head_item";
}

@component("headframe_item_cell")
export class HeadframeItemCell extends CommonTableCell {
  override readonly item_name = "headframe_item";
}

@component("title_item_cell")
export class TitleItemCell extends CommonTableCell {
  override readonly item_name = "title_item";
}

@component("bubble_item_cell")
export class BubbleItemCell extends CommonTableCell {
  override readonly item_name = "bubble_item";
}
