import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { PresentsWindow } from "./presents_window";
import { SevenSignInItem } from "./seven_sign_in_item";
import { DAYS, SevenSinInData } from "./seven_sin_in_data";

/** The presents of a newcomer's first days, and what is worth coming back for. */
@component("seven_sign_in_window")
export class SevenSignInWindow extends PresentsWindow<SevenSignInItem> {
  static readonly resPath = "prefab/hall/seven_sign_in/seven_sign_in_window";

  @ncg("promise.text:lab") promise: Label;
  protected override readonly cell = SevenSignInItem;

  override onShow() {
    super.onShow();
    const days = SevenSinInData.getDayCount();
    const isLast = days >= DAYS;
    if (this.promise.node.parent) this.promise.node.parent.active = !isLast;
    this.promise.text = ConfigLoad.SevenDaysSignInConfigData.getField(Math.max(1, days), "ShowContent") ?? "";
  }

  protected override initCell(cell: SevenSignInItem, index: number) {
    cell.init(index, SevenSinInData.getDayState(index));
  }

  protected override hasPresents() {
    return SevenSinInData.isHaveCanReceives();
  }

  protected override claim() {
    return SevenSinInData.requestReward();
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    seven_sign_in_window: object;
  }
}
