import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import "#scripts/client_core/time/time_scheduler";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { HallEntrance } from "#scripts/commons/hall/hall_entrance";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";

/** Node name of the hall's second icon for events, which opens the window on another tab. */
const SECOND_ENTRANCE = "banner_list2";
const SECOND_TAB = 2;

/** Hall icon that opens the running events of one tab. */
@component("banner_list_entrance")
export class BannerListEntrance extends HallEntrance {
  @ncg("inner:but.redpoint") redpoint: Node;
  protected override readonly lock = SystemTargetType.Banner_List;

  override onLoad() {
    super.onLoad();
    const key = this.tab === 0 ? RedDotKey.BannerList1 : RedDotKey.BannerList2;
    showBadge(this.redpoint, key);
  }

  override init() {
    super.init([GameEventType.ACTIVITY_OPEN_STATE_UPDATE, GameEventType.TIME_HOURLY]);
  }

  protected override isOpen() {
    return getFeature("BannerListData").canShowTypeEntrance(this.tab);
  }

  protected override enter() {
    openWindow("banner_list_window", { listType: this.tab });
  }

  private get tab() {
    return this.node.name === SECOND_ENTRANCE ? SECOND_TAB : 0;
  }
}
