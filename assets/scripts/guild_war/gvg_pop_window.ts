import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { showItems } from "#scripts/commons/goods/show_items";
import { GVGParamEnum, GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { GameDataGVG } from "./gamedata_gvg";
import { getWarWeek } from "./week/war_week";

/** Reminds the player of the guild war at login. */
@component("gvg_pop_window")
export class GvgPopWindow extends BaseWindow {
  static readonly resPath = "gvg/prefab/gvg_pop_window";

  override mask = 204;
  override animType = AnimationType.Scale;

  @ncg({ path: "timer.Layout.time", type: "Label" }) timeLabel: Label;
  @ncg("bg_1.Layout") rewards: Node;

  override onShow() {
    const prizes = String(GameDataGVG.getGvgParamValue(GVGParamEnum.PVP_GAME_POP_WINDOW) || "");
    if (!prizes) return this.close();
    showItems(this.rewards, prizes.split(","), { showCount: false, scale: 0.9 });
    this.setTimer(1, this.refresh);
  }

  @ccg("btn_goto")
  onClickGoto() {
    getFeature("GuildManager").gotoGuildView();
    this.close();
  }

  @ccg("btn_close")
  onClickClose() {
    this.close();
  }

  private refresh() {
    const isReminderDue = GameDataGVG.isRunning(GVGTimeNodeType.Signup) || GameDataGVG.isWarEvening();
    if (isReminderDue) this.timeLabel.text = getWarWeek().phaseText;
    else this.close();
  }
}
