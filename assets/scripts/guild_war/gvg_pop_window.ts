import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { neighbour } from "#scripts/client_core/modules/business";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { showItems } from "#scripts/commons/goods/show_items";
import { GetTimeCmpInfoWithActTime } from "#scripts/game_data/activities/act_time_rules";
import { GVGParamEnum, GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { GameDataGVG } from "./gamedata_gvg";

const { Signup, Safe, GVGEnd } = GVGTimeNodeType;

/** Greets the player when his guild goes to war. */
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
    neighbour("GuildManager").gotoGuildView();
    this.close();
  }

  @ccg("btn_close")
  onClickClose() {
    this.close();
  }

  private refresh() {
    const text = textNow();
    if (text) this.timeLabel.text = text;
    else this.close();
  }
}

/** Nothing when there is nothing to wait for. */
function textNow() {
  const leftTo = (phase: GVGTimeNodeType) => {
    const node = GameDataGVG.convertTimeNode2ActTime(phase);
    return node ? GetTimeCmpInfoWithActTime(node).leftTimeStr : "";
  };
  if (GameDataGVG.isRunning(Signup)) {
    const isSignedUp = neighbour("GuildManager").isSelfGvgSignUpTimeValid();
    return isSignedUp ? `i18n_11279(${leftTo(Safe)})` : `i18n_11280(${leftTo(Signup)})`;
  }
  if (!GameDataGVG.isWarEvening()) return undefined;
  const now = ServerTime.getServerTime();
  const [start = 0, end = 0] = [Safe, GVGEnd].map(
    (phase) => GameDataGVG.convertTimeNode2ActTime(phase)?.startTs,
  );
  return now < start ? `i18n_11279(${leftTo(Safe)})` : `i18n_11278(${TimeUtils.getFormatTime(end - now)})`;
}
