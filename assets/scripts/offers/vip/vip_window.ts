import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GF } from "#scripts/global/facts/global_functions";

/** Tells the best customers how to reach a customer service of their own. */
@component("vip_window")
export class VipWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/shop/vip/vip_window";

  override mask = BACKDROP_OPACITY;
  override animType = AnimationType.Scale;

  @ncg("window") override windowNode: Node | undefined = undefined;
  @ncg({ path: "window.picture", type: "Sprite" }) picture: Sprite;

  override onShow() {
    const { vipQrPicOpen, vipQrPicUrl } = SystemInfo;
    this.picture.node.active = Boolean(vipQrPicOpen && vipQrPicUrl);
    if (this.picture.node.active) void GF.loadImg(vipQrPicUrl, this.picture);
  }

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }
}
