import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { TenThousandDraw } from "./ten_thousand_draw_manager";

/** Hall icon of the event, shown while it is running. */
@component("TenThousandDrawEntrance")
export class TenThousandDrawEntrance extends BaseComponent {
  /** Window that the button opens. The hall preloads it if the button is visible. */
  readonly opens = "ten_thousand_draw_window";
  @ncg("inner:but.redpoint") redpoint: Node;

  init() {}

  override onLoad() {
    super.onLoad();
    if (!SystemInfo.smod_ten_thousand_draw) return this.node.destroy();
    showBadge(this.redpoint, RedDotKey.TenThousandDraw);
    Notifier.listen(GameEventType.TEN_THOUSAND_DRAW_TIME_UPDATE, this.refresh, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.refresh, this);
    this.schedule(this.hideWhenOver, 1);
    this.refresh();
  }

  @ccg("inner:but")
  onClick() {
    openWindow(this.opens);
  }

  private refresh() {
    this.node.active = TenThousandDraw.isOpen();
  }

  private hideWhenOver() {
    const { activityEndTime } = TenThousandDraw;
    if (activityEndTime >= 0 && activityEndTime <= ServerTime.getServerTime()) this.node.active = false;
  }
}
