import { component } from "#engine/component";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataManager } from "#scripts/commons/start/gamedata_manager";
import { GF } from "#scripts/global/definitions/global_functions";
import { getItemRow, getTilePath } from "#scripts/global/items/item_rows";

/** A possible reward of a barbecue. */
@component("territory_bbq_reward_item")
export class TerrioryBBQRewardItem extends BaseComponent {
  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg({ path: "icon", type: "Sprite" }) icon: Sprite;
  private itemId = 0;

  init(itemId: string) {
    this.itemId = Number(itemId);
    GF.setTexture(this.quality, getTilePath(getItemRow(this.itemId)?.quality));
    GF.setTexture(this.icon, GF.getLocalItemPath(this.itemId));
  }

  @ccg("")
  onClick() {
    GameDataManager.clickItemIntroduce(this.itemId, this.node);
  }
}
