import { component } from "#engine/component";
import type { TouchEvent } from "#engine/touch";
import type { Label } from "#engine/widgets/label";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { PopUp } from "#scripts/global/windows/pop_up";

interface Purchase {
  data: { prodPrice: number | string };
  /** `payMethod` is 1 if a friend pays. */
  callback?: (payMethod: 0 | 1) => void;
}

/** Asks who pays: the player or a friend. */
@component("select_pay")
export class SelectPay extends PopUp {
  static readonly resPath = "prefab/hall/select_pay/select_pay";

  override mask = BACKDROP_OPACITY;

  @ncg("window.price:lab") price: Label;

  override onShow({ data }: Purchase) {
    this.price.text = `¥${Number(data.prodPrice).toFixed(2)}`;
  }

  @ccg([
    { node: "window.friend:but", customEventData: 1 },
    { node: "window.self:but", customEventData: 0 },
  ])
  onClickPayMethod(_touch: TouchEvent, payMethod: 0 | 1) {
    const { callback } = this.showParam as Purchase;
    this.close();
    callback?.(payMethod);
  }
}
