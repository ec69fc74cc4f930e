import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";

export interface HelpRow {
  /** Text key of the description. */
  desc: string;
  /** Name of an image. Most rows have none. */
  icon: string;
}

/** One row of a help text: the text, and its image or otherwise its number. */
@component("help_list_item")
export class HelpListItem extends CommonTableCell {
  @ncg("icon:spr") icon: Sprite;
  @ncg("number") number: Node;
  @ncg("number.number:lab") numberLabel: Label;
  @ncg("desc:ric") desc: RichText;

  override updateView(index: number, { desc, icon }: HelpRow) {
    this.icon.node.active = Boolean(icon);
    this.number.active = !icon;
    if (icon) GF.setTexture(this.icon, Const.HelpIconPath + icon);
    this.numberLabel.text = index + 1;
    this.desc.text = desc;
  }
}
