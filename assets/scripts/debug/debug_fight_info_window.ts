import { component } from "#engine/component";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { regDebugList } from "#scripts/client_core/debug/debug_list";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { TouchMode } from "#scripts/client_core/screens/ui_enum";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { DebugFightInfo } from "#scripts/fight/debugdata_fight_info_display";
import { FightEventType } from "#scripts/fight/fight_events";
import { DebugFightInfoBar } from "./debug_fight_info_bar";

const UPDATE_SECONDS = 0.5;

/** Damage, damage taken and healing of the player's gloops, in the fight behind this window. */
@component("debug_fight_info_window")
export class DebugFightInfoWindow extends BaseWindow {
  static readonly resPath = "debug/debug_fight_info_window";

  override coverFight = false;
  override touchMode = TouchMode.None;

  @ncg({ list: "window.list.bar[1-6]", type: DebugFightInfoBar }) bars: DebugFightInfoBar[];

  override onLoad() {
    super.onLoad();
    Notifier.listen(FightEventType.DEBUG_REFRESH_VIEW, this.refresh, this);
    this.schedule(this.refresh, UPDATE_SECONDS);
  }

  override onShow() {
    DebugFightInfo.enableDebug = true;
    this.refresh();
  }

  @ccg("window.reset:but")
  onClickReset() {
    Notifier.trigger(FightEventType.DEBUG_FIGHT_RESET);
  }

  @ccg("window.close:but")
  onClickClose() {
    Notifier.trigger(FightEventType.DEBUG_FIGHT_CLOSE);
    this.close();
  }

  private refresh() {
    const totals = DebugFightInfo.getTotals();
    for (const [i, bar] of this.bars.entries()) {
      bar.node.active = i < totals.length;
      if (totals[i]) bar.show(totals[i], totals[0].dealt);
    }
  }
}

regDebugList([{ title: "战斗统计", callfunc: () => ViewFactory.popWindow("debug_fight_info_window") }]);
