import { component } from "#engine/component";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg } from "#scripts/client_core/binding/node_decorator";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { PopUp } from "#scripts/global/windows/pop_up";

/** Opens the customer service, with the phone's own function if there is one. */
export function openCustomerService() {
  if (core.Device.supportCustomerService()) core.Device.openCustomerService();
  else openWindow("set_up_service_window");
}

/** Shows how to reach the support team if the phone has no function for it. */
@component("set_up_service_window")
export class SetUpServiceWindow extends PopUp {
  static readonly resPath = "prefab/launch/set_up_service_window";

  override mask = BACKDROP_OPACITY;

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
}
