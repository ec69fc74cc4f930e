import { component } from "#engine/component";
import { NodeEvent } from "#engine/node";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { showLock } from "#scripts/global/widgets/show_lock";
import { LineupRecommend } from "./lineup_recommend";

/** Button that opens the recommended teams. */
@component("lineup_recommend_entrance")
export class LineupRecommendEntrance extends BaseComponent {
  override onLoad() {
    super.onLoad();
    this.node.active = LineupRecommend.isgOpen();
    const badge = this.node.find("redpoint");
    if (badge) showBadge(badge, RedDotKey.LineupRecomment);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.updateLock, this);
    this.node.on(NodeEvent.touchEnd, this.onClick, this);
    this.updateLock();
  }

  private onClick() {
    if (!LineupRecommend.isgOpen()) return;
    if (LineupRecommend.isUnLock()) LineupRecommend.showWindow();
    else GF.showTip(SystemLock.getDesc(LineupRecommend.lock));
  }

  private updateLock() {
    showLock(this.node, !LineupRecommend.isUnLock());
  }
}
