import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { ProgressBar } from "#engine/widgets/progress_bar";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import type { GameDrawCard } from "#scripts/entity/draw_records";
import { ButtonEventInterface } from "#scripts/game_data/button_event_behavior";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { getAdDrawCount as sizeForAds } from "#scripts/game_data/rules/draw_sizes";
import { SystemLock } from "#scripts/game_data/systemLock";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import { openWindow } from "#scripts/global/windows/open_window";
import { DrawAdButton } from "./draw_ad_button";
import { DrawButton } from "./draw_button";
import { DrawConst, POOLS, type PoolName } from "./draw_const";
import { DrawPrivilegeButton } from "./draw_privilege_button";
import { GameDataDraw, getPoolRecord } from "./gamedata_draw";

export interface PoolData {
  drawType: string;
  drawStringType: PoolName;
  drawCard: GameDrawCard | undefined;
}

/** Returns the player's progress in the three pools. */
export const getPools = (): PoolData[] =>
  POOLS.map(({ drawType, drawStringType }) => ({
    drawType,
    drawStringType,
    drawCard: getPoolRecord(drawType),
  }));

const getConstant = (name: Parameters<typeof ConfigLoad.DrawCardConstData.getConst>[0]) =>
  ConfigLoad.DrawCardConstData.getConst(name) ?? 0;

/**
 * Returns the number of items in a free draw or in one for an ad. It grows with each ad watched for the pool,
 * up to a maximum. `extraAds` is the number of further ads to count.
 */
export function countAdDrawItems(name: PoolName, extraAds = 0) {
  const { totalCnt } = ButtonEventInterface.getBtnAdStatus(DrawConst.DrawTypeFuncId[name]);
  return sizeForAds(ConfigLoad.DrawCardConstData, totalCnt + extraAds);
}

/** Sets up a button for a paid draw in one of three sizes. */
export function initDrawButton(button: DrawButton, drawType: string, size: "min" | "max" | "pro") {
  button.init(
    drawType,
    `${size}_draw`,
    getConstant(`${size}DrawItemId`),
    getConstant(`${size}DrawPrice`),
    getConstant(`${size}DrawCount`),
  );
}

/** Shows a pool's level, and the progress to the next one on a bar and as a label. */
export function showPoolLevel(pool: PoolData, level: Label, bar: ProgressBar, textLabel: Label) {
  const currentLevel = pool.drawCard?.level ?? 0;
  const exp = Number(pool.drawCard?.exp ?? 0);
  const neededExp = ConfigLoad.DrawCardData.getExp(currentLevel, pool.drawStringType) ?? 0;
  level.text = `i18n_748(${currentLevel})`;
  const isFull = currentLevel > 0 && exp >= neededExp;
  bar.progress = isFull ? 1 : exp / (neededExp || 1);
  textLabel.text = isFull ? "i18n_20" : `${exp}/${neededExp}`;
}

/** A pool with its draw buttons. */
@component("draw_item")
export class DrawItem extends CommonTableCell {
  @ncg({ path: "title:lab", type: "Label", optional: true }) title: Label | undefined;
  @ncg({ path: "level:lab", type: "Label", optional: true }) level: Label | undefined;
  @ncg({ path: "exp", type: "ProgressBar", optional: true }) bar: ProgressBar | undefined;
  @ncg({ path: "exp.text:lab", type: "Label", optional: true }) exp: Label | undefined;
  @ncg({ path: "min", comp: "draw_button" }) minNode: Node;
  @ncg({ path: "max", comp: "draw_button" }) maxNode: Node;
  @ncg({ path: "ad", comp: DrawAdButton, type: DrawAdButton }) videoBtn: DrawAdButton;
  @ncg({ path: "free", comp: DrawPrivilegeButton, type: DrawPrivilegeButton })
  freeButton: DrawPrivilegeButton;
  @ncg("lock") lock: Node;
  @ncg({ path: "lock.text:lab", type: "Label" }) lockText: Label;
  @ncg({ path: "altar", optional: true }) altar: Node | undefined;
  private cardData: PoolData | undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.updateLock, this);
    for (const event of [GameEventType.PRIVILEGE_UPDATE, GameEventType.FREE_ADS_RECIEVE_CHANGE])
      Notifier.listen(event, this.redraw, this);
  }

  override updateView(_index: number, data: PoolData, _view?: unknown) {
    this.cardData = data;
    const { drawType, drawStringType: name } = data;
    if (this.title) this.title.text = POOLS.find((pool) => pool.drawType === drawType)?.title ?? "";
    if (this.altar) for (const child of this.altar.children) child.active = child.name === name;
    if (this.level && this.bar && this.exp) showPoolLevel(data, this.level, this.bar, this.exp);
    initDrawButton(getDrawButton(this.minNode), drawType, "min");
    initDrawButton(getDrawButton(this.maxNode), drawType, "max");
    const isFree = GameDataDraw.hasFreeDraw(drawType);
    this.freeButton.node.active = isFree;
    this.videoBtn.node.active = !isFree;
    const size = countAdDrawItems(name);
    if (isFree) this.freeButton.init(drawType, name, "privilege_draw", size);
    else this.videoBtn.init(drawType, name, "ad_draw", size);
    this.updateLock();
  }

  isUnlock() {
    return !this.cardData || SystemLock.isUnlock(this.unlockKey);
  }

  getLockDesc() {
    return SystemLock.getLockInfo(this.unlockKey)?.Desc ?? "";
  }

  getMaxBtnNode() {
    return this.maxNode;
  }

  /**
   * Target of the tutorial: the large draw, or another one if the player can't pay for it. Otherwise the
   * player would be stuck.
   */
  getGuideNode() {
    const payable = [this.getMaxBtnNode(), this.minNode].find((node) => getDrawButton(node).canPay);
    return payable ?? (this.freeButton.node.active ? this.freeButton.node : this.videoBtn.node);
  }

  @ccg({ node: "info", optional: true })
  onClickOdds() {
    if (this.cardData?.drawCard) openWindow("draw_prob_info_window", this.cardData);
  }

  @ccg("lock")
  onClickLock() {
    GF.showTip(this.getLockDesc());
  }

  private get unlockKey() {
    return DrawConst.DrawTypeSystemTargetType[this.cardData?.drawStringType ?? "equip"];
  }

  private redraw() {
    if (this.cardData) this.updateView(0, this.cardData);
  }

  private updateLock() {
    this.lock.active = !this.isUnlock();
    this.lockText.text = this.getLockDesc();
  }
}

/** Returns the draw button of a node. Screens use either the plain one or the one that takes tickets. */
export function getDrawButton(node: Node) {
  return node.components.find((part) => part instanceof DrawButton) as DrawButton;
}
