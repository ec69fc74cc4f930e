import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Sprite } from "#engine/widgets/sprite";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { rememberGloops } from "#scripts/commons/draws/drawn_gloops";
import type { CommonItemView } from "#scripts/commons/goods/common_item_view";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { parseReward } from "#scripts/global/items/reward_entry";
import { closeEventWindows } from "#scripts/global/windows/close_event_windows";
import { openWindow } from "#scripts/global/windows/open_window";
import { Page } from "#scripts/global/windows/page";
import { holdPopups } from "#scripts/global/windows/popup_queue";
import pools from "./gamedata_role_draw";
import { showDrawResults } from "./pool_draw";
import { ShopDrawRoleRewardItem } from "./shop_draw_role_reward_item";

const MULTI_DRAW_COUNT = 10;
/** Number of large slots, which come first and are for the special prizes. */
const SPECIAL_SLOT_COUNT = 4;
/** Seconds for which the egg shakes before the draw. */
const SHAKE_SECONDS = 1;
/** Maximum number of seconds for which pop-ups wait for the response after the egg has shaken. */
const MAX_RESPONSE_SECONDS = 10;
/** Seconds between two reward windows. */
const WINDOW_INTERVAL_SECONDS = 0.1;
/** Seconds between opening the shop and the tip that the player has too few tickets. */
const TIP_DELAY_SECONDS = 0.2;

/** A hero pool: its prizes, how many copies of each are left for the player, and buttons to draw. */
@component("shop_draw_role_window")
export class ShopDrawRoleWindow extends Page {
  static readonly resPath = "prefab/hall/shop/draw_role/shop_draw_role_window";

  @ncg("top.ribbon.title:lab") title: Label;
  @ncg({ list: "sheet.item[0-9]", type: "Node" }) slots: Node[];
  @ncg({ path: "held", type: "common_item_view" }) ownedItemView: CommonItemView;
  @ncg("left.time:lab") timeLabel: Label;
  @ncg({ list: "sheet.draw_[1-2]", type: "Button" }) drawButtons: Button[];
  @ncg({ list: "sheet.draw_[1-2].face.cost.costIcon:spr", type: "Sprite" }) costIcons: Sprite[];
  @ncg({ list: "sheet.draw_[1-2].face.cost.cost:lab", type: "Label" }) prices: Label[];
  @ncg({ path: "shop:but", type: "Node" }) shop: Node;
  @ncg("recorder") recorder: Node;
  /** Blocks all touches during a draw. */
  @ncg("block") blocker: Node;
  @ncg({ path: "block.egg", type: "Skeleton" }) egg: Skeleton;
  private cardPoolId = 0;
  private costItemId = 0;
  /**
   * Start of the pool, and end of the board (set of prizes) that is shown, in seconds. Stored, because
   * `getPoolTime` returns the next board's end as soon as this one is over.
   */
  private boardTimes: number[] = [];

  override onLoad() {
    super.onLoad();
    this.recorder.active = core.Frame.isShowRecordNode();
    Notifier.listen(GameEventType.HERO_DRAW_CARD, this.showDrawnGloops, this);
    Notifier.listen(GameEventType.HERO_DRAW_CNT, this.showPool, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    // Stop waiting after a login, because the result of an earlier draw never arrives.
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.endDraw, this);
    this.schedule(this.showTime, 1);
  }

  override onShow(poolId: number) {
    this.unblock();
    this.cardPoolId = poolId;
    this.boardTimes = pools.getPoolTime(poolId).map((date) => ServerTime.getTimeStampByDate(date));
    this.showPool();
    this.showTime();
  }

  @ccg("sheet.draw_1")
  onClickOne() {
    this.tryDraw(1);
  }

  @ccg("sheet.draw_2")
  onClickTen() {
    this.tryDraw(MULTI_DRAW_COUNT);
  }

  @ccg("help:but")
  onClickHelp() {
    const { currentBoard } = this;
    if (currentBoard) openWindow("guild_help_window", { title: "i18n_281", name: currentBoard.help });
  }

  @ccg("shop:but")
  onClickShop() {
    openWindow("activity_shop", { actId: pools.actId, itemId: this.costItemId });
  }

  /**
   * The board from which the player draws: a set of prizes with a title and a price. A pool has one board
   * after the other.
   */
  private get currentBoard() {
    return pools.getPoolInfoById(pools.getCurPoolIndexById(this.cardPoolId) ?? 0);
  }

  private showPool() {
    this.title.text = this.currentBoard?.title ?? "";
    this.showRewards();
    this.showCost();
    this.showButtons();
  }

  /**
   * Shows the prizes. The common ones always begin after the large slots, even if there are fewer special
   * prizes.
   */
  private showRewards() {
    const prizes = pools.getPoolData(pools.getCurPoolIndexById(this.cardPoolId) ?? 0) ?? [];
    let skipped = 0;
    for (const [index, slot] of this.slots.entries()) {
      const prize = prizes[index - skipped];
      const isCommonInLargeSlot = index < SPECIAL_SLOT_COUNT && prize?.special === 0;
      if (isCommonInLargeSlot) skipped++;
      const [cell] = slot.children;
      cell.active = prize !== undefined && !isCommonInLargeSlot;
      if (cell.active) GF.addScriptComponent(cell, ShopDrawRoleRewardItem).initUI(this.cardPoolId, prize);
    }
  }

  private showCost() {
    const { item, count = 1 } = parseReward(this.currentBoard?.consume ?? "");
    this.costItemId = Number(item);
    this.ownedItemView.initParams({ itemId: this.costItemId });
    for (const [index, draws] of [1, MULTI_DRAW_COUNT].entries()) {
      GF.setTexture(this.costIcons[index], GF.getLocalItemPath(this.costItemId));
      this.prices[index].text = `x${count * draws}`;
    }
  }

  /** Updates the draw buttons. Gray ones still react to a tap, and show what is missing. */
  private showButtons() {
    const canDraw = pools.bDrawRole(this.cardPoolId);
    const ownedCount = GameDataPlayer.getItemCount(this.costItemId);
    for (const [index, draws] of [1, MULTI_DRAW_COUNT].entries())
      GF.setSpriteGray(
        this.drawButtons[index].node.getComponent("Sprite") as Sprite,
        !canDraw || ownedCount < draws,
      );
  }

  private onItemChanged(change?: { itemId: number }) {
    if (!change || change.itemId === this.costItemId) this.showButtons();
  }

  private showTime() {
    if (!this.node.activeInHierarchy) return;
    const [start, end] = this.boardTimes;
    const now = ServerTime.getServerTime();
    const isOpen = start < now && now < end;
    this.timeLabel.text = isOpen ? TimeUtils.getFormatTime(end - now) : "i18n_1172";
    // Stay open during a draw that began in the last second, so that the player sees its result.
    if (!isOpen && !this.blocker.active) closeEventWindows("shop_draw_role_window", "activity_shop");
  }

  // Drawing

  private tryDraw(count: number) {
    if (this.blocker.active) return;
    if (!pools.bDrawRole(this.cardPoolId)) GF.showTip("i18n_984");
    else if (GameDataPlayer.getItemCount(this.costItemId) < count) this.offerTickets();
    else this.draw(count);
  }

  private offerTickets() {
    this.onClickShop();
    this.scheduleOnce(() => GF.showTip("i18n_729"), TIP_DELAY_SECONDS);
  }

  private draw(count: number) {
    this.blocker.active = true;
    holdPopups("result", SHAKE_SECONDS + MAX_RESPONSE_SECONDS);
    rememberGloops();
    this.egg.node.active = true;
    this.egg.play("animation");
    AudioHelper.playEffect("sounds/fight/roll");
    this.scheduleOnce(() => pools.roleDrawCard(this.cardPoolId, count), SHAKE_SECONDS);
  }

  private async showDrawnGloops() {
    this.blocker.active = true;
    holdPopups("result", SHAKE_SECONDS);
    const pause = () =>
      new Promise<void>((resolve) => this.scheduleOnce(() => resolve(), WINDOW_INTERVAL_SECONDS));
    const hasHighQuality = await showDrawResults(pools.getDrawCarInfo() ?? {}, pause);
    if (!this.isAlive) return;
    this.endDraw();
    if (hasHighQuality) getFeature("markData").popRoleWindow();
  }

  private endDraw() {
    this.unblock();
    this.showPool();
  }

  private unblock() {
    this.blocker.active = false;
    this.egg.node.active = false;
  }
}
