import { component } from "#engine/component";
import type { Sprite } from "#engine/widgets/sprite";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GF } from "#scripts/global/definitions/global_functions";
import { PopUp } from "#scripts/global/windows/pop_up";

/** Shows VIP players how to reach their own customer service. */
@component("vip_window")
export class VipWindow extends PopUp {
  static readonly resPath = "prefab/hall/shop/vip/vip_window";

  override mask = BACKDROP_OPACITY;

  @ncg({ path: "window.picture", type: "Sprite" }) image: Sprite;

  override onShow() {
    const { vipQrPicOpen, vipQrPicUrl } = SystemInfo;
    this.image.node.active = Boolean(vipQrPicOpen && vipQrPicUrl);
    if (this.image.node.active) void GF.loadImg(vipQrPicUrl, this.image);
  }
}
