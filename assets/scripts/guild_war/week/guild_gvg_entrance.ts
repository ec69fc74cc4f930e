import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { obs } from "#scripts/client_core/binding/obs_decorator";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { GVGTimeNodeType } from "#scripts/game_data/rules/guild_war_rules";
import { setButtonImage } from "#scripts/global/widgets/button_look";
import { openWindow } from "#scripts/global/windows/open_window";
import { queuePopup } from "#scripts/global/windows/popup_queue";
import { GameDataGVG } from "../gamedata_gvg";
import { getWarWeek, isMapOpen, watchWarWeek } from "./war_week";

/** Button to sign up for this week's war, or to enter it. */
@component("guild_gvg_entrance")
export class GuildGVGEntrance extends BaseComponent {
  @ncg({ path: "timer.Layout.time", type: "Label" }) time: Label;
  @ncg({ path: "btn_signup", type: "Button" }) signUpButton: Button;
  @ncg({ path: "btn_signup.face.txt", type: "Label" }) signUpText: Label;
  @ncg("btn_enter") enterButton: Node;
  @ncg({ list: ["btn_signup.redpoint", "btn_enter.redpoint"] }) redpoints: Node[];
  /**
   * Start of the sign-up for which the window has already opened automatically. Stored, because this page can
   * stay open until the next week's sign-up.
   */
  private openedForSignup: number | undefined = undefined;

  override onLoad() {
    super.onLoad();
    watchWarWeek(this.refresh, this);
    for (const node of this.redpoints) showBadge(node, RedDotKey.GuildGvg);
    this.schedule(this.onSecond, 1);
    this.refresh();
  }

  override onEnable() {
    super.onEnable();
    void this.offerSignup();
  }

  @obs(SystemInfo, "showGvg")
  refresh() {
    this.initParse();
    this.node.active = getFeature("GuildManager").canShowGvgEntrance() && Boolean(SystemInfo.showGvg);
    this.showPhase();
  }

  private onSecond() {
    if (this.node.active && !GameDataGVG.GVG_DEBUG_MODEL) this.showPhase();
  }

  private showPhase() {
    const { phaseText, signUpText, isSignedUp, canEnter } = getWarWeek();
    this.time.text = phaseText;
    this.signUpText.text = signUpText;
    setButtonImage(this.signUpButton, `images/kit/button_${isSignedUp ? "yellow" : "green"}`);
    this.signUpButton.node.active = !canEnter;
    this.enterButton.active = canEnter;
  }

  /**
   * Opens the sign-up window when the guild's page opens, if the player can sign up and the window hasn't
   * opened by itself before.
   */
  private async offerSignup() {
    const begin = GameDataGVG.convertTimeNode2ActTime(GVGTimeNodeType.Signup)?.startTs;
    const guild = getFeature("GuildManager");
    const hasOpened = () => this.openedForSignup === begin;
    if (hasOpened() || !GameDataGVG.isRunning(GVGTimeNodeType.Signup) || !guild.isJoinGuild()) return;
    if (!(await guild.c2sGetMyGuildData()) || !this.isAlive || !this.node.activeInHierarchy) return;
    // Check again, because the player may have opened the page twice before the response.
    if (hasOpened() || guild.isSelfGvgSignUpTimeValid() || !guild.warConditions.every(({ result }) => result))
      return;
    this.openedForSignup = begin;
    // Stop if the hall's icon has opened the window already.
    if (ViewFactory.findWindow("guild_gvg_signup_window").length > 0) return;
    // Check again when it is this window's turn, because the player may be on another page by then.
    queuePopup("question", () => this.isAlive && this.node.activeInHierarchy && this.onClickSignUp());
  }

  @ccg("btn_signup")
  onClickSignUp() {
    openWindow("guild_gvg_signup_window");
    getFeature("gamedata_subscribe").subGuild();
  }

  @ccg("btn_enter")
  onClickEnter() {
    if (!getFeature("GuildManager").isSelfGvgSignUpTimeValid() || !isMapOpen()) return;
    openWindow("guild_gvg_details_window");
    getFeature("gamedata_subscribe").subGuild();
  }

  @ccg("btn_tip")
  onClickTip() {
    openWindow("gvg_help_window");
  }
}
