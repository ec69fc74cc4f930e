import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { BaseComponent } from "#scripts/client_core/base_component";
import { Log } from "#scripts/client_core/log";
import { ccg, ncg } from "#scripts/client_core/node_decorator";
import { Notifier } from "#scripts/client_core/notifier";
import { ServerTime } from "#scripts/client_core/server_time";
import { SystemInfo } from "#scripts/client_core/system_info";
import { TimeUtils } from "#scripts/client_core/time_utils";
import { GameEventType } from "#scripts/global/game_event";
import { GF } from "#scripts/global/global_functions";
import { openWindow } from "#scripts/global/open_window";
import { RedDotKey } from "#scripts/global/red_dot_key";
import { inTwoLines } from "#scripts/global/two_lines";
import { Badges } from "#scripts/hall/badges";
import { BattlePassData } from "./battlepass_data";

/** The hall's way to the season pass, with the time that is left of the season. */
@component("battlepass_entrance")
export class BattlePassEntrance extends BaseComponent {
  @ncg("inner:but.red") red: Node;
  @ncg({ path: "inner:but.icon", type: "Sprite" }) icon: Sprite;
  @ncg("time:lab") time: Label;
  private badges: Badges | undefined = undefined;
  private end = 0;

  init() {
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.refresh, this);
    Notifier.listen(GameEventType.BATTLEPASS_NEXTPASS, this.refresh, this);
    this.badges = new Badges({ [RedDotKey.Battlepass]: this.red });
    this.badges.bind();
    this.refresh();
  }

  override onDestroy() {
    this.badges?.release();
    super.onDestroy();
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
    this.end = BattlePassData.initActTime().endTs;
    // The end of a season stops the clock, and the next season needs it again.
    this.stopTimer(this.onUpdate);
    this.setTimer(1, this.onUpdate);
  }

  private onUpdate() {
    const left = this.end - ServerTime.getServerTime();
    this.time.text = left > 0 ? inTwoLines(TimeUtils.getFormatTime4(left)) : "";
    // In its last second the season still runs.
    if (left >= 0) return;
    this.stopTimer(this.onUpdate);
    this.node.active = BattlePassData.canShowEntrance();
  }
}
