import { component } from "#engine/component";
import { type Node, NodeEvent } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import { tween, tweens } from "#engine/tween";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { ButtonEventInterface, showRefusal } from "#scripts/game_data/button_event_behavior";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GlobalCfgId } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Util } from "#scripts/global/definitions/util";
import { openWindow } from "#scripts/global/windows/open_window";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import gamedata_mine from "./gamedata_mine";
import { MineConst } from "./mine_const";
import { type ItemAmount, mine_utils } from "./mine_utils";

const { Tiegao, HuangjinTeigao, Zuantou, Zhayao } = MineConst.ItemId;

/** Rows of `GlobalConfigData` with the number of tools that an ad gives, by item. */
const TOOLS_PER_AD_ROWS: Readonly<Record<number, number | undefined>> = {
  [Tiegao]: GlobalCfgId.AD_TIEGAO,
  [Zhayao]: GlobalCfgId.AD_ZHAYAO,
  [Zuantou]: GlobalCfgId.AD_ZUANTOU,
};

/** Distance at which a tap becomes a drag. */
const DRAG_DISTANCE = 20;
/** Speed at which a dropped tool returns, in units per second. */
const RETURN_SPEED = 2000;

/** Called when a tool is selected, or dragged over the blocks. */
export interface ToolCallbacks {
  select(itemId: number): void;
  move(event: TouchEvent): void;
  end(event: TouchEvent): void;
  cancel(): void;
}

/** A tool of the mine, to select or to drag onto a block. Normal and golden pickaxes share one view. */
@component("mine_common_item_view")
export class MineCommonItemView extends BaseView {
  @ncg({ path: "selected", optional: true }) selected: Node | undefined;
  @ncg("move") draggedNode: Node;
  @ncg("move.num:lab") numberLabel: Label;
  @ncg({ path: "move.spr_item", type: "Sprite" }) icon: Sprite;
  @ncg({ path: "move.unusable", optional: true }) unusable: Node | undefined;
  @ncg("video") video: Node;
  @ncg({ path: "video.video:but", type: "Node" }) videoButton: Node;
  @ncg("video.video:but.ad") adIcon: Node;
  @ncg("video.video:but.free_ad") freeIcon: Node;
  @ncg("video.video:but.cnt:lab") adsLeftLabel: Label;
  @ncg("video.tips") tips: Node;
  @ncg("video.tips.item.num:lab") adRewardLabel: Label;
  itemId = 0;
  touching = false;
  adButtonEnabled = true;
  private callbacks: ToolCallbacks | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    Notifier.listen(GameEventType.MINE_RECOVERY_UPDATE, this.updateCount, this);
    Notifier.listen(GameEventType.MINE_SELECT_GREEN, this.onUsable, this);
    Notifier.listen(GameEventType.MINE_SELECT_NONE, this.onUsable, this);
    Notifier.listen(GameEventType.MINE_SELECT_RED, this.onUnusable, this);
    Notifier.listen(GameEventType.FREE_ADS_RECIEVE_CHANGE, this.onFreeAds, this);
    this.setSelected(false);
    this.setUnusable(false);
  }

  override onEnable() {
    super.onEnable();
    if (this.itemId) this.updateCount();
  }

  initParams({ itemId }: { itemId?: number }) {
    if (itemId) this.itemId = itemId;
    this.updateCount();
    this.updateAdReward();
  }

  initMineItem(params: { itemId?: number }, canTouch: boolean, callbacks: ToolCallbacks) {
    this.initParams(params);
    const handlers = [
      [NodeEvent.touchStart, this.onDragStart],
      [NodeEvent.touchMove, this.onDragMove],
      [NodeEvent.touchEnd, this.onDragEnd],
      [NodeEvent.touchCancel, this.onDragEnd],
    ] as const;
    for (const [event, handler] of handlers) {
      this.node.off(event, handler, this);
      if (canTouch) this.node.on(event, handler, this);
    }
    this.callbacks = callbacks;
  }

  /**
   * Returns the item ID of the view's tool. If only golden pickaxes are left, they replace the normal ones.
   */
  getUseItemId() {
    const { itemId } = this;
    const isGolden =
      itemId === Tiegao &&
      gamedata_mine.getItemCount(Tiegao) <= 0 &&
      gamedata_mine.getItemCount(HuangjinTeigao) > 0;
    return isGolden ? HuangjinTeigao : itemId;
  }

  setSelected(on: boolean) {
    if (this.selected) this.selected.active = on;
  }

  setUnusable(on: boolean) {
    if (this.unusable) this.unusable.active = on;
  }

  // Count and ads

  private onItemChanged(change?: { itemId: number }) {
    if (!change?.itemId || !this.node.activeInHierarchy) return;
    const isOwn =
      change.itemId === this.itemId || (this.itemId === Tiegao && change.itemId === HuangjinTeigao);
    if (isOwn) this.updateCount();
  }

  private updateCount() {
    this.numberLabel.text = Util.formatNumber(gamedata_mine.getItemCount(this.getUseItemId()));
    this.updateVideo();
  }

  private updateVideo() {
    this.adButtonEnabled = true;
    this.video.active = gamedata_mine.getItemCount(this.itemId) <= 0;
    const placement = MineConst.ItemId2FuncId[this.itemId];
    if (!placement) return;
    const { cnt, maxCnt, freeTag } = ButtonEventInterface.getBtnAdStatus(placement);
    const usedCount = Math.max(0, cnt);
    const maxCount = Math.max(0, maxCnt);
    const canWatch = usedCount < maxCount;
    this.adButtonEnabled = canWatch;
    GF.setNodeGray(this.video, !canWatch, true);
    this.adsLeftLabel.text = `${maxCount - usedCount}/${maxCount}`;
    this.tips.active = canWatch;
    this.adIcon.active = !freeTag;
    this.freeIcon.active = freeTag;
    if (this.itemId === Tiegao) this.showPickaxe(canWatch);
  }

  private showPickaxe(canWatch: boolean) {
    const pickaxeId = this.getUseItemId();
    // With golden pickaxes, hide the button if there is no ad left, because it would only show other ways to
    // get normal ones.
    if (pickaxeId === HuangjinTeigao) this.video.active = canWatch;
    GF.setTexture(this.icon, GF.getLocalItemPath(pickaxeId));
    Notifier.trigger(GameEventType.MINE_TIEGAO_SWITCH, pickaxeId);
  }

  private updateAdReward() {
    const row = TOOLS_PER_AD_ROWS[this.itemId];
    this.adRewardLabel.text = row ? `X${ConfigLoad.GlobalConfigData.getString(row)}` : "";
  }

  private onFreeAds() {
    this.updateVideo();
    this.updateAdReward();
  }

  @ccg("video.video:but")
  onClickVideo() {
    if (!this.adButtonEnabled) return GF.showObtainWay(this.itemId);
    return runExclusively(this, () => this.watchAd());
  }

  private async watchAd() {
    const placement = MineConst.ItemId2FuncId[this.itemId] ?? 0;
    const response = await ButtonEventInterface.btnClickEvent(placement).catch(showRefusal);
    const rewards = mine_utils.makeItemIdNumMap(toItemAmounts(response?.Rewards));
    if (rewards && Object.keys(rewards).length > 0) openWindow("mine_reward_window", { rewards });
  }

  // Choosing and dragging

  @ccg("")
  onClickTool() {
    this.callbacks?.select(this.getUseItemId());
  }

  private onDragStart(event: TouchEvent) {
    // Ignore touches of the ad button, which is part of the tool's node, and tools that are used up.
    if (event.target !== this.node || gamedata_mine.getItemCount(this.getUseItemId()) <= 0) return;
    this.touching = true;
    // Draw the tool in front of the others.
    this.node.siblingIndex = -1;
    this.followTouch(event);
  }

  private onDragMove(event: TouchEvent) {
    if (!this.touching) return;
    this.followTouch(event);
    this.callbacks?.move(event);
  }

  /** Also called for canceled touches, because a touch that ends outside of the tool is canceled. */
  private onDragEnd(event: TouchEvent) {
    if (!this.touching) return;
    this.touching = false;
    this.setUnusable(false);
    this.flyBack();
    const { x, y, isLost } = event.touch;
    if (isLost) return this.callbacks?.cancel();
    const position = this.node.toLocal(x, y);
    if (GF.nodeContainsPos(this.node, position)) this.callbacks?.select(this.getUseItemId());
    else this.callbacks?.end(event);
  }

  private followTouch({ touch }: TouchEvent) {
    tweens.stopTarget(this.draggedNode);
    if (Math.hypot(touch.x - touch.startX, touch.y - touch.startY) < DRAG_DISTANCE) {
      this.draggedNode.setPosition(0, 0);
      return;
    }
    this.callbacks?.select(this.getUseItemId());
    this.draggedNode.position = this.node.toLocal(touch.x, touch.y);
  }

  private flyBack() {
    const { x, y } = this.draggedNode.position;
    tweens.stopTarget(this.draggedNode);
    tween(this.draggedNode)
      .to(Math.hypot(x, y) / RETURN_SPEED, { position: { x: 0, y: 0 } })
      .start();
  }

  private onUsable() {
    if (this.touching) this.setUnusable(false);
  }

  private onUnusable() {
    if (this.touching) this.setUnusable(true);
  }
}

/** Converts an ad's rewards from a map of counts by item ID. */
function toItemAmounts(rewards: unknown): ItemAmount[] {
  const entries = Object.entries((rewards ?? {}) as Record<string, number>);
  return entries.map(([itemId, count]): ItemAmount => [Number(itemId), Number(count)]);
}
