import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { getCurrentAndNextStar } from "#scripts/commons/stars/star_facts";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataGoods } from "#scripts/game_data/gamedata_goods";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { parseItems } from "#scripts/game_data/tables/items";
import { GF } from "#scripts/global/definitions/global_functions";
import { GameDataMount } from "./gamedata_mount";

/** Cost of a senior mount's next star, and how much of it the player has. */
@component("personal_mount_senior_item")
export class PersonalMountSeniorItem extends BaseComponent {
  @ncg({ path: "quality", type: "Sprite" }) quality: Sprite;
  @ncg({ path: "icon", type: "Sprite" }) icon: Sprite;
  @ncg("count:lab") count: Label;

  initFromSeniorMountUpgrade({ mountId }: { mountId: number }) {
    const star = GameDataMount.MountMgr.MountSkins.get(mountId)?.Level ?? 0;
    const { current, next } = getCurrentAndNextStar(
      ConfigLoad.SeniorMountConfigData.getCfgByGroup(mountId) ?? [],
      star,
    );
    const [cost] = parseItems((next ?? current)?.UpgradeItem ?? "");
    if (!cost) return;
    GF.setTexture(this.quality, GameDataGoods.getItemQualityPath(cost.itemId));
    GF.setTexture(this.icon, GameDataGoods.getItemIconPath(cost.itemId));
    this.count.text = `${GameDataPlayer.getItemCount(cost.itemId)}/${next ? cost.count : "--"}`;
  }
}
