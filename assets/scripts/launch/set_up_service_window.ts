import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { core } from "#scripts/client_core/modules/core_module";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GF } from "#scripts/global/facts/global_functions";

/** How players reach the support team where the phone offers no way of its own. */
@component("set_up_service_window")
export class SetUpServiceWindow extends BaseWindow {
  static readonly resPath = "prefab/launch/set_up_service_window";

  override mask = BACKDROP_OPACITY;
  override animType = AnimationType.Scale;

  @ncg("window") override windowNode: Node | undefined = undefined;

  @ccg("window.contact.copy:but")
  onClickCopy() {
    const { contactInfo, overSeaKefu, customerUrl } = SystemInfo;
    const data = contactInfo.customer || overSeaKefu || customerUrl;
    if (data) core.Device.setClipboardData({ data });
    else GF.showTip("i18n_970");
  }

  @ccg("window.store.go:but")
  onClickStore() {
    core.SDK.goAppStore();
  }

  @ccg("window.close:but")
  onClickClose() {
    this.close();
  }
}
