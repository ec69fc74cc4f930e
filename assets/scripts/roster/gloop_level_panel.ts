import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import type { Sprite } from "#engine/widgets/sprite";
import { palette } from "#kit/palette";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { ButtonEventInterface, showRefusal } from "#scripts/game_data/button_event_behavior";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { FUNCID } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { TouchCountNode } from "#scripts/global/widgets/touch_count_node";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { GloopFeeding } from "./gloop_feeding";

/** `GlobalConfigData` row with the number of items for an ad. */
const ITEMS_PER_AD_SETTING_ID = 301;

/** Number of single taps in a row after which the player is told that the button can be held. */
const TAPS_BEFORE_HINT = 3;
/** Minimum number of items in one press that shows that the player knows about holding the button. */
const MIN_COUNT_TO_HIDE_HINT = 4;

/** The level of a gloop, and the buttons that raise it. */
@component("gloop_level_panel")
export class GloopLevelPanel extends BaseComponent {
  @ncg("owned") ownedPanel: Node;
  @ncg("owned.level:lab") levelLabel: Label;
  @ncg("owned.exp:pro") expBar: ProgressBar;
  @ncg("owned.exp:pro.text:lab") expLabel: Label;
  @ncg({ path: "buttons.upgrade:but", comp: TouchCountNode, type: TouchCountNode })
  upgradeButton: TouchCountNode;
  @ncg("buttons.upgrade:but.face.cost.costIcon:spr") costIcon: Sprite;
  @ncg("buttons.upgrade:but.face.cost.cost:lab") costLabel: Label;
  @ncg("buttons.break:but") breakButton: Button;
  @ncg("buttons.max") maxMark: Node;
  @ncg("buttons.video:but") adButton: Button;
  @ncg({ path: "buttons.video:but.icon", type: "Sprite" }) adIcon: Sprite;
  @ncg("buttons.video:but.tip.text:lab") adCountLabel: Label;
  @ncg("long_tips") holdHint: Node;

  /** Called after each step of feeding, with the gloop's level before it. */
  onFed: ((levelBefore: number) => void) | undefined = undefined;
  private roleId = 0;
  private costItem = 0;
  /** Number of single taps in a row. */
  private showLongPressTips = 0;
  private readonly feeding = new GloopFeeding();

  override onLoad() {
    super.onLoad();
    this.upgradeButton.setParams({
      oneCall: () => this.onClickOneUpgrade(),
      endCall: (count) => this.onClickAllUpgrade(count),
    });
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    Notifier.listen(GameEventType.ADSINFO_UPDATE, this.updateAdButton, this);
    // End the press when the app is hidden, because the end of the touch isn't reported then.
    Notifier.listen(GameEventType.FRAME_ON_HIDE, this.endPress, this);
  }

  showGloop(id: number) {
    // End the press if another finger is still holding the button for the previous gloop.
    if (id !== this.roleId) this.endPress();
    this.roleId = id;
    this.costItem = GameDataRole.getCostItem(id);
    GF.setTexture(this.costIcon, GF.getLocalItemPath(this.costItem));
    this.updateLongPressState(0);
    this.updateLevel();
    this.updateCost();
    this.updateAdButton();
  }

  endPress() {
    this.upgradeButton.onBtnTouchEnd();
  }

  updateLevel() {
    const gloop = GameDataRole.getRoleOwnDataById(this.roleId);
    this.ownedPanel.active = gloop !== undefined;
    const level = gloop?.Level ?? 0;
    const isMax = level >= GameDataRole.getMaxLevel(this.roleId);
    const isGrowing = level < GameDataRole.getCurrentStarMaxLevel(this.roleId);
    this.upgradeButton.node.active = gloop !== undefined && isGrowing;
    this.breakButton.node.active = gloop !== undefined && !isGrowing && !isMax;
    this.maxMark.active = gloop !== undefined && isMax;
    this.upgradeButton.setAvailable(isGrowing, !isGrowing);
    if (!gloop) return;
    const need = GameDataRole.getNeedExpByLevel(level);
    this.levelLabel.text = `i18n_748(${level})`;
    this.expLabel.text = isGrowing && need ? `${gloop.Exp}/${need}` : "i18n_67";
    this.expBar.progress = isGrowing && need ? gloop.Exp / need : 1;
  }

  // Leveling

  private onClickOneUpgrade() {
    const before = GameDataRole.getRoleOwnDataById(this.roleId)?.Level ?? 0;
    const isEmpty = GameDataPlayer.getItemCount(this.costItem) <= 0;
    this.feeding.feed(this.roleId);
    // End the press, otherwise the window that shows where to get items would open again with every step
    // while the button is held.
    if (isEmpty) return this.endPress();
    if (this.feeding.curLevelUp >= TAPS_BEFORE_HINT) this.updateLongPressState(this.feeding.curLevelUp);
    const gloop = GameDataRole.getRoleOwnDataById(this.roleId);
    if (gloop) GameDataRole.notifyLevel(gloop);
    this.onFed?.(before);
  }

  private onClickAllUpgrade(count: number) {
    const sent = this.feeding.end(this.roleId, count);
    if (sent > 0) this.updateLongPressState(sent);
  }

  /**
   * Shows or hides the hint that the button can be held. `count` is the number of items used in the last
   * press; 0 resets the hint.
   */
  private updateLongPressState(count: number) {
    const isTap = count === 1 && this.showLongPressTips < TAPS_BEFORE_HINT;
    if (isTap) this.showLongPressTips++;
    else this.showLongPressTips = 0;
    if (isTap && this.showLongPressTips === TAPS_BEFORE_HINT) this.holdHint.active = true;
    else if (count === 0 || count >= MIN_COUNT_TO_HIDE_HINT) this.holdHint.active = false;
  }

  private onItemChanged(change?: { itemId: number }) {
    // Also update the cost if the event has no item ID, because the last item may have been used up.
    if (!change?.itemId || change.itemId === this.costItem) this.updateCost();
  }

  private updateCost() {
    const ownedCount = GameDataPlayer.getItemCount(this.costItem);
    this.costLabel.text = `${Util.formatNumber(ownedCount)}/1`;
    this.costLabel.color = ownedCount > 0 ? palette.white : palette.lack;
    if (ownedCount <= 0) this.updateLongPressState(0);
  }

  // Items for an ad

  updateAdButton() {
    const status = ButtonEventInterface.getBtnAdStatus(FUNCID.ROLE_UP_ITEM);
    this.adButton.node.active = status !== undefined && status.cnt < status.maxCnt;
    GF.setTexture(this.adIcon, status.freeTag ? GF.getLocalItemPath(this.costItem) : "images/icon/ads");
    this.adCountLabel.text = `x${ConfigLoad.GlobalConfigData.getString(ITEMS_PER_AD_SETTING_ID)}`;
  }

  @ccg("buttons.video:but")
  onClickVideo() {
    return runExclusively(this, () => ButtonEventInterface.btnClickEvent(FUNCID.ROLE_UP_ITEM)).catch(
      showRefusal,
    );
  }
}
