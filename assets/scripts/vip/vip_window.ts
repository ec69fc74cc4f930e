import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { BACKDROP_OPACITY } from "#kit/palette";
import { BaseWindow } from "#scripts/client_core/base_window";
import { ccg, ncg } from "#scripts/client_core/node_decorator";
import { SystemInfo } from "#scripts/client_core/system_info";
import { AnimationType } from "#scripts/client_core/ui_enum";
import { GF } from "#scripts/global/global_functions";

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
