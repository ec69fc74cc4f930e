import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType, TouchMode } from "#scripts/client_core/screens/ui_enum";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { mayAffectItem } from "#scripts/global/items/item_change";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { closeEventWindows } from "#scripts/global/windows/close_event_windows";
import { openWindow } from "#scripts/global/windows/open_window";
import { showTickets } from "./journey_tickets";
import journey from "./tiangong_data";

interface JourneyOpening {
  /** Window to open on top, with the outcome of a fight. */
  viewName?: "tiangong_fight_result_win" | "tiangong_fight_result_lose";
  cb?(): void;
}

/** The floors of the journey, and the button to fight on the next one. */
@component("tiangong_main_window")
export class TianGongMainWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/activity/tiangong/tiangong_main_window";

  override touchMode = TouchMode.Screen;
  override displayType = DisplayType.FullCover;

  @ncg({ path: "content_node.PageView1.common_table_view", type: "common_table_view" }) list: CommonTableView;
  @ncg("top.left.LeftTime:lab") timeLeftLabel: Label;
  @ncg("btm.lineup:but") lineupButton: Button;
  @ncg("btm.enter:but.face.cost.cost_icon:spr") ticketIcon: Sprite;
  @ncg("btm.enter:but.face.cost.count:lab") ticketCountLabel: Label;
  @ncg("btm.enter:but.face.redpoint") redPoint: Node;
  private endTime = 0;
  private ticketId = 0;

  override onLoad() {
    super.onLoad();
    showBadge(this.redPoint, RedDotKey.TianGongFirst);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    // Redraw after a login, because a floor may have been won although the response was lost.
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, () => this.onShow(), this);
    registerGuideTargets(this, { tiangong_troop: () => this.lineupButton.node });
  }

  override onShow({ viewName, cb }: JourneyOpening = {}) {
    if (viewName && !getFeature("GuideManager").isGuiding()) openWindow(viewName);
    cb?.();
    this.endTime = journey.getActTime();
    this.list.createCellListByData(journey.getTiangongLevelList());
    this.list.scrollToIndexItem(journey.getTianGongLevel() - 1);
    this.ticketId = showTickets(this.ticketIcon, this.ticketCountLabel);
    this.setTimer(1, this.showTime);
  }

  @ccg("btm.enter:but")
  onClickEnter() {
    void journey.requestFightRecord(() => journey.setRedDark());
  }

  @ccg("btm.lineup:but")
  onClickLineUp() {
    const floors = journey.getTiangongLevelList();
    const { blopCount } = floors[journey.getTianGongLevel() - 1] ?? floors[floors.length - 1];
    openWindow("select_heroes_window3", { aidCount: blopCount, noClickIdxs: [1] });
  }

  @ccg("top.help_btn")
  onClickHelp() {
    openWindow("guild_help_window", { title: "i18n_281", name: "WestJourney" });
  }

  @ccg("btm.close:but")
  onClickCbtn() {
    this.close();
  }

  private onItemChanged({ itemId }: { itemId: number }) {
    if (this.isShow && mayAffectItem(itemId, this.ticketId))
      showTickets(this.ticketIcon, this.ticketCountLabel);
  }

  private showTime() {
    const secondsLeft = this.endTime - ServerTime.getServerTime();
    this.timeLeftLabel.text = secondsLeft > 0 ? TimeUtils.getFormatTime5(secondsLeft) : "";
    if (secondsLeft > 0) return;
    this.unschedule(this.showTime);
    closeEventWindows("tiangong_main_window");
  }
}
