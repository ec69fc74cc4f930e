import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import type { ItemCost } from "#scripts/commons/heroes/gamedata_role";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";

/** A price: how many of an item the player has, and how many are needed. */
@component("promote_item_node")
export class PromoteItemNode extends BaseComponent {
  @ncg("icon:spr") icon: Sprite;
  @ncg("num:lab") count: Label;
  private itemId = 0;

  initData([itemId, neededCount]: ItemCost) {
    this.itemId = itemId;
    const ownedCount = GameDataPlayer.getItemCount(itemId);
    GF.setTexture(this.icon, GF.getLocalItemPath(itemId));
    this.count.text = `${Util.formatNumber(ownedCount)}/${Util.formatNumber(neededCount)}`;
    this.count.color = ownedCount >= neededCount ? palette.brightGreen : palette.brightRed;
  }

  @ccg("")
  onClickItem() {
    if (!GF.openItemSource(this.itemId)) GF.showItemTips(this.itemId, this.node);
  }
}
