import { component } from "#engine/component";
import type { TouchEvent } from "#engine/touch";
import { ccg } from "#scripts/client_core/binding/node_decorator";
import { core } from "#scripts/client_core/modules/core_module";
import { PopUp } from "#scripts/global/windows/pop_up";

/** Lets the player choose one of the payment methods of the phone app. */
@component("native_select_pay")
export class NativeSelectPay extends PopUp {
  static readonly resPath = "prefab/hall/select_pay/native_select_pay";

  override mask = 150;

  @ccg([
    { node: "window.wechat:but", customEventData: "1" },
    { node: "window.alipay:but", customEventData: "2" },
  ])
  onClickPayMethod(_touch: TouchEvent, key: string) {
    core.SDK.setPayType((this.showParam as Record<string, string>)[key]);
    this.close();
  }
}
