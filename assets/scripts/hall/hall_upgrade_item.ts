import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween } from "#engine/tween";
import type { Align } from "#engine/widgets/align";
import { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { formatPercent } from "#scripts/commons/goods/bonus_texts";
import { GameDataConst } from "#scripts/game_data/gamedata_const";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import { Const } from "#scripts/global/definitions/const2";
import { COIN_ID } from "#scripts/global/definitions/currencies";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { formatLevel } from "#scripts/global/widgets/short_texts";
import { TouchCountNode } from "#scripts/global/widgets/touch_count_node";
import { SmoothPropUpgradeManager } from "./smooth_prop_upgrade_manager";
import { queueLevelRequest } from "./upgrade_queue";

/**
 * Number of extra levels that each step adds while the button is held. In each pair, the second number
 * applies once the current hold has bought more levels than the first.
 */
const extraLevels = [
  [50, 49],
  [30, 9],
  [15, 4],
  [5, 1],
];
const getExtraLevels = (bought: number) => extraLevels.find(([above]) => bought > above)?.[1] ?? 0;

/** Steps of up to this many levels play the feedback for each level, larger ones only once. */
const MAX_SINGLE_FEEDBACK = 2;
/** Seconds between two pulses of the value. */
const PULSE_SECONDS = 0.1;
/** Seconds until the tip about missing coins can appear again. */
const TIP_COOLDOWN_SECONDS = 2;

/** Tiles behind the icons, in order of the list. */
const tiles = ["peach", "rose", "leaf", "sky", "sand", "peach", "violet", "violet"];
const KIT = "images/kit/";

/** Images of the button for a player who can pay, and for one who can't. */
const looks = {
  open: { up: `${KIT}button_green`, down: `${KIT}button_green_down` },
  gray: { up: `${KIT}button_grey`, down: `${KIT}button_grey_down` },
};

const MAX_REACHED_TEXT = "i18n_1010";

export interface UpgradeData {
  /** Name of the property in the player's record. */
  prop: string;
  name: string;
  percent?: boolean;
  /** Name of the icon in the folder `FightPropIcon`. */
  resPath: string;
}

/**
 * A property that can be upgraded with coins. While the button is held, levels are only bought locally.
 * Releasing it requests them from the server.
 */
@component("HallUpgradeItem")
export class HallUpgradeItem extends BaseComponent {
  static readonly resPath = "prefab/hall/hall_upgrade_item";
  @ncg({ path: "name", type: "Label" }) nameLabel: Label;
  @ncg({ path: "lv", type: "Label" }) levelLabel: Label;
  @ncg({ path: "allNode.all", type: "Label" }) valueLabel: Label;
  @ncg({ path: "btn", comp: TouchCountNode, type: TouchCountNode }) button: TouchCountNode;
  @ncg({ path: "btn.layout.expend", type: "Label" }) costLabel: Label;
  @ncg("btn_max") maxButton: Node;
  @ncg({ path: "type", type: "Sprite" }) icon: Sprite;
  @ncg({ path: "typeBack", type: "Sprite" }) iconBackground: Sprite;
  @ncg("light") light: Node;
  @ncg("lock") lock: Node;
  @ncg({ path: "lock.lock", type: "Label" }) lockLabel: Label;

  private prop = "";
  private propName = "";
  private percent = false;
  /** The level shown, which is ahead of the server's while levels are being bought. */
  private propLv = 0;
  private maxLevel = 0;
  /** Number of levels bought during the current hold. */
  private clickOut = 0;
  /**
   * Coins spent on levels that the server hasn't confirmed yet. While there are any, the row shows the bought
   * level.
   */
  private unconfirmedCoins = 0;
  /** Whether the highest level is reached (0 or 1); -1 until the server has sent the level once. */
  private lastMaxState = -1;
  private showingTips = false;
  private isPulsing = false;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    Notifier.listen(GameEventType.GAME_DATA_COIN_PANEL_CHANGE, this.onItemChanged, this);
    Notifier.listen(GameEventType.GAME_DATA_PROP, this.onServerChange, this);
    this.button.setParams({ oneCall: () => this.buyStep(), endCall: () => this.onRelease() });
  }

  updateView(index: number, { prop, name, percent = false, resPath }: UpgradeData) {
    this.prop = prop;
    this.propName = name;
    this.percent = percent;
    this.lastMaxState = -1;
    this.clickOut = 0;
    GF.setTexture(this.icon, GameDataConst.FightPropIcon + resPath);
    GF.setTexture(this.iconBackground, `${KIT}inner_${tiles[index % tiles.length]}`);
    this.light.active = false;
    this.updateUI();
  }

  getProp() {
    return this.prop;
  }

  getBtnNode() {
    return this.button.node;
  }

  /** Reports the levels bought so far, even if the button isn't released. */
  endHold() {
    this.button.onBtnTouchEnd();
  }

  // Drawing

  private onServerChange() {
    if (this.prop) this.updateUI(true);
  }

  private onItemChanged(change?: { itemId: number }) {
    if (this.prop && (!change || change.itemId === COIN_ID)) this.updateGray();
  }

  private updateUI(isFromServer = false) {
    this.propLv = this.getLevelToShow(isFromServer);
    this.nameLabel.text = this.propName;
    this.updateLock();
    this.updateMax(isFromServer);
    this.updatePanel(this.unconfirmedCoins > 0);
  }

  private getLevelToShow(isFromServer: boolean) {
    const level = GameDataPlayer.getGamePlayerPropLevel(this.prop);
    if (!SystemInfo.smoothPropUpgradeOpen) return this.unconfirmedCoins > 0 ? this.propLv : level;
    const localLevels = SmoothPropUpgradeManager.getInstance();
    if (!isFromServer) return Math.max(level, localLevels.getLocalPropLv(this.prop));
    if (level && this.propLv > level) {
      localLevels.setLocalPropLv(this.prop, this.propLv);
      return this.propLv;
    }
    localLevels.deleteLocalPropLv(this.prop);
    return level;
  }

  private updateLock() {
    const { lock, needProp = "", level } = SystemLock.getPropUpgradeLock(this.prop);
    this.lock.active = lock;
    if (!lock) return;
    this.lockLabel.text = `i18n_1009(${GameDataConst.FightBaseProp[needProp]?.name ?? needProp},${level})`;
  }

  private updateMax(isFromServer = false) {
    this.maxLevel = GameDataPlayer.getPropMaxLevel(this.prop);
    const isMax = this.propLv >= this.maxLevel;
    this.maxButton.active = isMax;
    this.button.node.active = !isMax;
    if (!isFromServer) return;
    const isFirstReport = isMax && this.lastMaxState !== 1;
    this.lastMaxState = Number(isMax);
    if (isFirstReport) Notifier.trigger(GameEventType.GAME_PROP_MAX_LEVEL);
  }

  private updatePanel(isAhead: boolean) {
    this.levelLabel.text = formatLevel(this.propLv);
    const localValue = GameDataPlayer.calLocalPropValue(this.prop, this.propLv);
    const serverValue = GameDataPlayer.getGamePlayerPropValue(this.prop);
    if (!isAhead && Math.trunc(localValue) !== Math.trunc(serverValue)) {
      Log.e(this.prop, "属性计算前后端值不一致！请检查！");
      Log.e("本地计算值=>", localValue, ", 后端值=>", serverValue);
    }
    const value = isAhead ? localValue : serverValue;
    this.valueLabel.text = this.percent ? formatPercent(value) : Util.formatNumber(value);
    this.costLabel.text = Util.formatNumber(GameDataPlayer.getPropCost(this.prop, this.propLv));
    this.scheduleOnce(this.alignValue);
    this.updateGray();
  }

  private alignValue() {
    this.valueLabel.node.getComponent<Align>("Align")?.updateAlignment();
  }

  /** Grays out the button if the player can't pay. It still reacts to a tap, and shows what is missing. */
  private updateGray() {
    const look = this.canPay ? looks.open : looks.gray;
    const button = this.button.getComponent(Button);
    if (!button || button.looks === look) return;
    button.looks = look;
    GF.setTexture(this.button.node, look.up);
  }

  private get canPay() {
    return GameDataPlayer.getEnoughExpend(this.prop, this.propLv) >= 0;
  }

  // Buying

  private buyStep() {
    const remaining = this.maxLevel - this.propLv;
    if (remaining < 1) return GF.showTip(MAX_REACHED_TEXT);
    const levels = 1 + Math.min(remaining, getExtraLevels(this.clickOut));
    const isSingle = levels <= MAX_SINGLE_FEEDBACK;
    let bought = 0;
    while (bought < levels && this.buyLevel(isSingle)) bought++;
    if (!isSingle && bought > 0) this.celebrate();
  }

  private buyLevel(isSingle: boolean) {
    if (this.propLv >= this.maxLevel) {
      GF.showTip(MAX_REACHED_TEXT);
      return false;
    }
    if (!this.canPay) {
      this.showMissingCoins();
      return false;
    }
    const price = Math.floor(GameDataPlayer.getPropCost(this.prop, this.propLv));
    GameDataPlayer.useCoinCount -= price;
    this.unconfirmedCoins += price;
    this.propLv++;
    this.clickOut++;
    // Play the sound only once per hold, because one for each level would rattle.
    if (this.clickOut === 1) AudioHelper.playEffect(Const.Music.Intensify);
    this.light.active = true;
    if (isSingle) this.celebrate();
    this.updatePanel(true);
    this.updateLock();
    this.updateMax();
    return true;
  }

  /**
   * Plays the feedback for bought levels, and notifies the screens that show the coins. `setGamePlayerProp`
   * has no effect here, because it only works until the player has entered the game.
   */
  private celebrate() {
    GameDataPlayer.setGamePlayerProp(this.prop, this.propLv);
    Notifier.trigger(GameEventType.GAME_DATA_COIN_PANEL_CHANGE, { itemId: COIN_ID });
    this.pulse();
    getFeature("GuideManager").sendFinishEvent("click_upgrade_prop");
  }

  private pulse() {
    if (this.isPulsing) return;
    this.isPulsing = true;
    this.scheduleOnce(() => {
      this.isPulsing = false;
    }, PULSE_SECONDS);
    tween(this.valueLabel.node)
      .to(PULSE_SECONDS / 2, { scale: 1.4 })
      .to(PULSE_SECONDS / 2, { scale: 1 })
      .start();
    Notifier.trigger(GameEventType.FIGHT_UI_EVENT, { evt: "upgrade" });
  }

  private showMissingCoins() {
    if (this.showingTips) return;
    this.showingTips = true;
    this.scheduleOnce(() => {
      this.showingTips = false;
    }, TIP_COOLDOWN_SECONDS);
    GF.showTip("i18n_729");
  }

  private onRelease() {
    this.light.active = false;
    this.clickOut = 0;
    void queueLevelRequest(this);
  }

  async requestLevels() {
    // Wait if a new hold has begun. When it ends, all levels are requested together.
    if (this.clickOut > 0 || this.unconfirmedCoins === 0) return;
    const { unconfirmedCoins } = this;
    const count = this.propLv - GameDataPlayer.getGamePlayerPropLevel(this.prop);
    // Don't deduct the costs from the bag yet. Until the purchase is confirmed, the server's coin updates
    // don't include it, and would refund the costs.
    const { useCoinCount } = GameDataPlayer;
    GameDataPlayer.useCoinCount = 0;
    const response = GameDataPlayer.upgradeOneProp(this.prop, count);
    this.changeCoins(useCoinCount);
    await response;
    this.changeCoins(unconfirmedCoins);
    this.unconfirmedCoins -= unconfirmedCoins;
    if (this.unconfirmedCoins > 0) return;
    // Show the server's level again, in case some levels weren't accepted.
    SmoothPropUpgradeManager.getInstance().deleteLocalPropLv(this.prop);
    if (this.isAlive) this.updateUI();
  }

  private changeCoins(amount: number) {
    GameDataPlayer.useCoinCount += amount;
    Notifier.trigger(GameEventType.GAME_DATA_COIN_PANEL_CHANGE, { itemId: COIN_ID });
  }

  @ccg("btn_max")
  onClickMax() {
    GF.showTip("i18n_1011");
  }
}
