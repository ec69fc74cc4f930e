import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { BACKDROP_OPACITY } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { PopUp } from "#scripts/global/windows/pop_up";
import { VipData } from "./vip_data";

/** The VIP experience for today's login, and for tomorrow's. */
@component("vip_daily_exp_window")
export class VipDailyExpWindow extends PopUp {
  static readonly resPath = "prefab/hall/shop/vip/vip_daily_exp_window";

  override mask = BACKDROP_OPACITY;
  override clickHide = true;

  @ncg("window.gained:lab") gainedExpLabel: Label;
  @ncg("window.board.days:lab") days: Label;
  @ncg("window.board.tomorrow:lab") tomorrowExpLabel: Label;

  override onShow({ AddExp = 0 }: { AddExp?: number }) {
    this.gainedExpLabel.text = `+${AddExp}`;
    this.days.text = String(VipData.getContinueLoginDays());
    this.tomorrowExpLabel.text = `+${VipData.getNextDayLoginExp()}`;
  }

  @ccg("window.ok:but")
  onClickOk() {
    this.close();
  }
}
