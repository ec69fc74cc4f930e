import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { ItemStack } from "#scripts/game_data/item_stacks";
import { GF } from "#scripts/global/definitions/global_functions";
import { getItemRow, getTilePath } from "#scripts/global/items/item_rows";
import { formatCount } from "./mail_item";

/** A reward attached to a mail. */
@component("mail_detail_item")
export class MailDetailItem extends BaseComponent {
  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg({ path: "icon", type: "Sprite" }) icon: Sprite;
  @ncg({ path: "num", type: "Label" }) num: Label;
  @ncg("mask") mask: Node;

  init(reward: ItemStack, isClaimed: boolean) {
    GF.setTexture(this.quality, getTilePath(getItemRow(reward.ItemId)?.quality));
    GF.setTexture(this.icon, GF.getLocalItemPath(reward.ItemId));
    this.num.text = formatCount(reward);
    this.mask.active = isClaimed;
  }
}
