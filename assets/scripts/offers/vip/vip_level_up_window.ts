import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Sprite } from "#engine/widgets/sprite";
import { BACKDROP_OPACITY } from "#kit/palette";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { PopUp } from "#scripts/global/windows/pop_up";
import { showGrants } from "./shop_vip_add_item";
import { VipData } from "./vip_data";

/** Announces that the player has reached a higher VIP level. */
@component("vip_level_up_window")
export class VipLevelUpWindow extends PopUp {
  static readonly resPath = "prefab/hall/shop/vip/vip_level_up_window";
  static override readonly values = ["linePre"];

  override mask = BACKDROP_OPACITY;

  @ncg({ path: "window.before", type: "Sprite" }) oldLevelImage: Sprite;
  @ncg({ path: "window.now", type: "Sprite" }) newLevelImage: Sprite;
  @ncg("window.grants") grants: Node;
  declare linePre: Prefab;

  /** `nowLevel` is the level before the rise. */
  override onShow({ nowLevel, newLevel }: { nowLevel: number; newLevel: number }) {
    AudioHelper.playEffect(Const.Music.Complete);
    GF.setTexture(this.oldLevelImage, VipData.getVipIcon(nowLevel));
    GF.setTexture(this.newLevelImage, VipData.getVipIcon(newLevel));
    showGrants(this.grants, this.linePre, VipData.get2LevelDiff(newLevel, nowLevel));
  }

  @ccg("window.ok:but")
  onClickOk() {
    this.close();
  }
}
