import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { SpriteFrame } from "#engine/sprite_frame";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { DisplayType } from "#scripts/client_core/screens/ui_enum";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { showBadges } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { FlyAnimCtr } from "#scripts/global/widgets/fly_anim_new";
import { closeEventWindows } from "#scripts/global/windows/close_event_windows";
import { confirmThen } from "#scripts/global/windows/confirm_then";
import { openWindow } from "#scripts/global/windows/open_window";
import { BattlePassData } from "./battlepass_data";
import { Pass, showRebate } from "./passes";
import { playThemeAnimation } from "./theme_animation";

const TITLE_PATH = "top.top_titlebg";
const LEVEL_PATH = "top.pro_panel";
const TABS_PATH = "top.toggleContainer";
/** Minimum level at which the player may move on to the next season. */
const MIN_LEVEL_FOR_NEXT_SEASON = 30;

/** The season pass: rewards and tasks in two tabs, below the season's image. */
@component("battlepass_window")
export class BattlePassWindow extends BaseWindow {
  static readonly resPath = "prefab/battlepass/battlepass_window";
  static override readonly values = ["top_titlebg", "top_titlebg_1"];

  override displayType = DisplayType.FullCover;

  @ncg({ path: "top.top_bg", type: "Sprite" }) topBg: Sprite;
  @ncg("top.top_spine") topSpine: Node;
  @ncg({ path: TITLE_PATH, type: "Sprite" }) titleBg: Sprite;
  @ncg(`${TITLE_PATH}.topTitile:lab`) topTitle: Label;
  @ncg("top.LeftTime:lab") leftTime: Label;
  @ncg({ path: `${LEVEL_PATH}.item_icon`, type: "Sprite" }) itemIcon: Sprite;
  @ncg(`${LEVEL_PATH}.pro_bar:pro`) experienceBar: ProgressBar;
  @ncg(`${LEVEL_PATH}.pro:lab`) experience: Label;
  @ncg(`${LEVEL_PATH}.level:lab`) level: Label;
  @ncg(`${TABS_PATH}.toggle_0.redpoint`) rewardBadge: Node;
  @ncg(`${TABS_PATH}.toggle_1.redpoint`) taskBadge: Node;
  @ncg("btm.nextPass") nextPass: Node;
  @ncg({ path: "btm.nextPass.nextPass:but.icon", type: "Sprite" }) nextIcon: Sprite;
  @ncg("btm.buyPass:but1.chaoji.rebates:lab") advancedRebateLabel: Label;
  @ncg("btm.buyPass:but2.chaoji.rebates:lab") seniorRebateLabel: Label;
  @ncg({ path: "btm.buyPass:but2", type: "Node" }) buySeniorButton: Node;
  /** Backgrounds of the title. The theme table refers to them by these names. */
  declare top_titlebg: SpriteFrame | string;
  declare top_titlebg_1: SpriteFrame | string;
  private endTime = 0;
  private shownAnimation = "";
  /** ID of the item that flies to the experience bar. */
  private flyItemId = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.BATTLEPASS_LOCK_ITEM_UPDATE, this.showExperience, this);
    Notifier.listen(GameEventType.BATTLEPASS_NEXTPASS, this.redraw, this);
    showBadges({
      [RedDotKey.BattlepassReward]: this.rewardBadge,
      [RedDotKey.BattlepassTask]: this.taskBadge,
    });
  }

  override start() {
    super.start();
    BattlePassData.isNeedPopTitleWindow();
  }

  override onEnable() {
    super.onEnable();
    this.redraw();
  }

  override onDisable() {
    FlyAnimCtr.targetPosMap[this.flyItemId] = null;
    super.onDisable();
  }

  override onShow(offersPasses?: unknown) {
    if (offersPasses) BattlePassData.offerPasses();
  }

  @ccg("btm.close:but")
  onClickClose() {
    this.close();
  }

  @ccg([
    { node: "btm.buyPass:but1", customEventData: Pass.advanced },
    { node: "btm.buyPass:but2", customEventData: Pass.senior },
  ])
  onClickBuy(_event: unknown, pass: Pass) {
    openWindow("battlepass_buy_pop_window", pass);
  }

  @ccg("btm.nextPass.nextPass:but")
  onClickNextPass() {
    confirmThen("i18n_11761", () => BattlePassData.requestNextPass(), "i18n_894");
  }

  // Drawing

  private redraw() {
    this.showTitle();
    this.showExperience();
    this.endTime = BattlePassData.initActTime().endTs;
    this.stopTimer(this.showTimeLeft);
    this.setTimer(1, this.showTimeLeft);
    this.buySeniorButton.active = BattlePassData.isSenorBattlePass();
    showRebate(this.advancedRebateLabel, Pass.advanced);
    showRebate(this.seniorRebateLabel, Pass.senior);
    this.nextPass.active =
      !BattlePassData.isLatestPass() && BattlePassData.getBpLevel() >= MIN_LEVEL_FOR_NEXT_SEASON;
    if (this.nextPass.active) GF.setTexture(this.nextIcon, BattlePassData.getNextIconPath());
    // Wait for the end of the frame, because the icon only reaches its final position then.
    this.scheduleOnce(this.updateFlyTarget);
  }

  private showTitle() {
    const theme = BattlePassData.getBpCurCfg();
    if (!theme) return;
    const { Titlebg, TitleSpine, TitleName, TitleNamebg } = theme;
    if (Titlebg) GF.setTexture(this.topBg, BattlePassData.getThemePath(Titlebg));
    if (TitleSpine && TitleSpine !== this.shownAnimation) playThemeAnimation(this.topSpine, TitleSpine);
    this.shownAnimation = TitleSpine;
    this.titleBg.node.active = TitleName !== "";
    this.topTitle.text = TitleName;
    GF.setTexture(this.titleBg, TitleNamebg === "top_titlebg_1" ? this.top_titlebg_1 : this.top_titlebg);
  }

  private showExperience() {
    const theme = BattlePassData.getBpCurCfg();
    if (!theme) return;
    const { Count = 0, Level = 0 } = BattlePassData.getExperience() ?? {};
    GF.setTexture(this.itemIcon, GF.getLocalItemPath(theme.lockItem));
    this.experienceBar.progress = Count / theme.Exp;
    this.experience.text = `${Count}/${theme.Exp}`;
    this.level.text = `${Level}`;
  }

  private updateFlyTarget() {
    this.flyItemId = BattlePassData.getBpCurCfg()?.lockItem ?? 0;
    FlyAnimCtr.targetPosMap[this.flyItemId] = this.itemIcon.node.worldPosition;
  }

  private showTimeLeft() {
    if (!this.endTime) return;
    const secondsLeft = this.endTime - ServerTime.getServerTime();
    this.leftTime.text = secondsLeft > 0 ? TimeUtils.getFormatTime4(secondsLeft) : "";
    if (secondsLeft > 0) return;
    this.stopTimer(this.showTimeLeft);
    closeEventWindows("battlepass_window", "battlepass_buy_pop_window", "battlepass_role_pop_window");
  }
}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    battlepass_window: boolean | undefined;
  }
}
