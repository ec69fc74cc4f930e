import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { setButtonImage } from "#scripts/global/widgets/button_look";
import { confirmThen } from "#scripts/global/windows/confirm_then";
import { openWindow } from "#scripts/global/windows/open_window";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { GameDataGVG } from "../gamedata_gvg";
import { GvgRankType } from "../gvg_ranking";
import { GuildGvgSignupConditionCell } from "./guild_gvg_signup_condition_cell";
import { getWarWeek, watchWarWeek } from "./war_week";

const { GvgHistoryGuildRank, GvgHistoryPlayerRank } = GvgRankType;
/**
 * `Code` when the server refuses a sign-up, for example because the sign-up is over or the guild is too weak.
 */
const SIGNUP_REFUSED_CODE = 1981;
const SUCCESS_SECONDS = 5;

/** Sign-up for this week's war. A button switches to the results of the last one. */
@component("guild_gvg_signup_window")
export class GuildGvgSignupWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/guild/guild_gvg/guild_gvg_signup_window";
  static override readonly values = ["btn_yellow", "btn_gree"];

  override mask = 205;
  override animType = AnimationType.Scale;

  @ncg("bg") override windowNode: Node | undefined = undefined;
  @ncg({ path: "bg.top.timer.Layout.time", type: "Label" }) time: Label;
  @ncg({ path: "bg.btm.btn_signup", type: "Button" }) signUpButton: Button;
  @ncg({ path: "bg.btm.btn_signup.face.txt", type: "Label" }) signUpText: Label;
  @ncg("bg.centent") conditionPage: Node;
  @ncg("bg.centent1") rankPage: Node;
  @ncg({
    list: "bg.centent.conditions.condition_cell_[0-2]",
    comp: GuildGvgSignupConditionCell,
    type: GuildGvgSignupConditionCell,
  })
  conditions: GuildGvgSignupConditionCell[];
  @ncg({ path: "bg.centent.signCnt", type: "Label" }) signCountLabel: Label;
  @ncg("bg.centent.btn_find") membersButton: Node;
  @ncg("bg.change_btn") changeButton: Node;
  @ncg("success_wind") success: Node;
  @ncg({ path: "success_wind.time", type: "Label" }) successTimeLabel: Label;
  /** Image of the button after the sign-up. */
  declare btn_yellow: string;
  /** Image of the button before the sign-up. */
  declare btn_gree: string;
  /** Server time in seconds at which the success message closes. */
  private sussceeClose = 0;

  override onLoad() {
    super.onLoad();
    watchWarWeek(this.showConditions, this);
    Notifier.listen(GameEventType.GUILD_ID_UPDATE, this.close, this);
    this.success.active = false;
    this.setTimer(1, this.onSecond);
    this.showConditions();
  }

  override onShow() {
    // Close the window if the player has no guild. They may have left it while the window was loading.
    if (!getFeature("GuildManager").isJoinGuild()) return this.close();
    GameDataGVG.GvgSettlementData = undefined;
    this.showPage(this.conditionPage);
    this.changeButton.active = false;
    void this.requestRanks();
  }

  private async requestRanks() {
    await GameDataGVG.c2sGVGGetLastTimeRank(GvgHistoryGuildRank);
    if (this.isAlive) this.changeButton.active = true;
  }

  private showConditions() {
    for (const [index, condition] of getFeature("GuildManager").warConditions.entries())
      this.conditions[index].setCell(condition);
    const count = getFeature("GuildManager").getGvgSignCnt();
    this.signCountLabel.text = `i18n_11796(${count})`;
    this.membersButton.active = count > 0;
  }

  private onSecond() {
    if (GameDataGVG.GVG_DEBUG_MODEL) {
      this.success.active = false;
      return;
    }
    const { phaseText, signUpText, isSignedUp } = getWarWeek();
    this.time.text = phaseText;
    this.signUpText.text = signUpText;
    setButtonImage(this.signUpButton, isSignedUp ? this.btn_yellow : this.btn_gree);
    if (!this.success.active) return;
    const secondsLeft = this.sussceeClose - ServerTime.getServerTime();
    this.successTimeLabel.text = `i18n_11277(${Math.round(secondsLeft)})`;
    if (secondsLeft <= 0) this.onClickSuccess();
  }

  private showPage(page: Node) {
    this.conditionPage.active = page === this.conditionPage;
    this.rankPage.active = page === this.rankPage;
  }

  // Signing up

  @ccg("bg.btm.btn_signup")
  onClickSignUp() {
    if (!getFeature("GuildManager").isJoinGuild()) return;
    const refusalText = this.findRefusalText();
    if (refusalText) return GF.showTip(refusalText);
    confirmThen("i18n_11801", () =>
      getFeature("GuildManager").c2sGVGSignUp(({ Code }) => this.onResponse(Code)),
    );
  }

  /** Text that says why the player can't sign up. The server checks whether the guild is strong enough. */
  private findRefusalText() {
    if (!GameDataGVG.GVG_DEBUG_MODEL && !GameDataGVG.isRunning(GVGTimeNodeType.Signup)) return "i18n_11271";
    if (!getFeature("GuildManager").getGuildCount().result) return "i18n_11272";
    if (!getFeature("GuildManager").getGuildSignup().result) return "i18n_11273";
    return getFeature("GuildManager").isSelfGvgSignUpTimeValid() ? "i18n_11270" : undefined;
  }

  private onResponse(code?: number) {
    if (!this.isAlive) return;
    if (code === 0) {
      this.sussceeClose = ServerTime.getServerTime() + SUCCESS_SECONDS;
      this.successTimeLabel.text = `i18n_11277(${SUCCESS_SECONDS})`;
      this.success.active = true;
      this.showConditions();
    } else if (code === SIGNUP_REFUSED_CODE) {
      GF.showTip("i18n_11276");
      this.signUpButton.node.active = false;
    } else Log.e(this._TAG, "i18n_11271", ServerTime.getServerTime());
  }

  @ccg("success_wind.btnClick")
  onClickSuccess() {
    this.success.active = false;
    getFeature("GuildManager").checkGVGSubscribe();
  }

  // Other buttons

  @ccg(["bg.centent.signCnt", "bg.centent.btn_find"])
  onClickFind() {
    if (getFeature("GuildManager").getGvgSignCnt() > 0)
      openWindow("guild_details_window", getFeature("GuildManager").gameGuildInfo);
  }

  @ccg("bg.change_btn")
  onClickChange() {
    this.showPage(this.rankPage.active ? this.conditionPage : this.rankPage);
  }

  @ccg([
    { node: "bg.centent1.conditions.condition_cell_0.btnClick", customEventData: GvgHistoryGuildRank },
    { node: "bg.centent1.conditions.condition_cell_1.btnClick", customEventData: GvgHistoryPlayerRank },
  ])
  async onClickRank(_event: unknown, guildRank: GvgRankType) {
    const ranks = await runExclusively("last war", () => GameDataGVG.c2sGVGGetLastTimeRank(guildRank));
    if (!this.isAlive) return;
    if (ranks?.size) openWindow("guild_gvg_history_rank_window", { guildRank });
    else GF.showTip("i18n_11274");
  }

  @ccg(["bg.top.btn_tip", "bg.reward"])
  onClickRewards() {
    openWindow("guild_gvg_reward_window");
  }

  @ccg("bg.btm.btn_close")
  onClickClose() {
    this.close();
  }
}
