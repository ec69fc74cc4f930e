import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { BattlePassData } from "./battlepass_data";

/** Hall icon of the season pass, with the time left in the season. */
@component("battlepass_entrance")
export class BattlePassEntrance extends BaseComponent {
  @ncg("inner:but.red") redpoint: Node;
  @ncg({ path: "inner:but.icon", type: "Sprite" }) icon: Sprite;
  @ncg("time:lab") time: Label;
  private endTime = 0;

  init() {
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.refresh, this);
    Notifier.listen(GameEventType.BATTLEPASS_NEXTPASS, this.refresh, this);
    showBadge(this.redpoint, RedDotKey.Battlepass);
    this.refresh();
  }

  @ccg("inner:but")
  onClick() {
    if (BattlePassData.isActiviting()) openWindow("battlepass_window");
  }

  private refresh() {
    this.node.active = BattlePassData.canShowEntrance() && Boolean(SystemInfo.showShop);
    if (!this.node.active) return;
    const icon = BattlePassData.getIconPath();
    if (!icon) {
      this.node.active = false;
      Log.e(this._TAG, "bp配置错误！");
      return;
    }
    GF.setTexture(this.icon, icon);
    this.endTime = BattlePassData.initActTime().endTs;
    // The timer stops at the end of a season, so restart it for the next one.
    this.stopTimer(this.showTimeLeft);
    this.setTimer(1, this.showTimeLeft);
  }

  private showTimeLeft() {
    const secondsLeft = this.endTime - ServerTime.getServerTime();
    this.time.text = secondsLeft > 0 ? TimeUtils.getFormatTime4(secondsLeft) : "";
    // Keep the icon during the last second, which still belongs to the season.
    if (secondsLeft >= 0) return;
    this.stopTimer(this.showTimeLeft);
    this.node.active = BattlePassData.canShowEntrance();
  }
}
