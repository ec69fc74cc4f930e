import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { Animation } from "#engine/widgets/animation";
import type { Label } from "#engine/widgets/label";
import type { RichText } from "#engine/widgets/rich_text";
import type { Skeleton } from "#engine/widgets/skeleton";
import type { Toggle } from "#engine/widgets/toggle";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { GAEvent, GAPropValue } from "#scripts/client_core/reports/ga_event";
import { BIlog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { CommonItemCostView } from "#scripts/commons/goods/common_item_cost_view";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { TreasuryBarType, type TreasuryReward } from "#scripts/game_data/rules/treasury_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { getItemRow } from "#scripts/global/items/item_rows";
import { openWindow } from "#scripts/global/windows/open_window";
import { holdPopups } from "#scripts/global/windows/popup_queue";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { CelebrationViewBase, showCelebrationRewards } from "../celebration_view_base";
import { TreasuryData } from "./treasury_data";
import { TreasuryPoolView } from "./treasury_pool_view";
import { TreasuryRewardItem } from "./treasury_reward_item";
import { TreasuryVault } from "./treasury_vault";

type DrawResponse = ResponseFields<typeof ClientProtocols.BaoKuDraw>;

/** A draw, from the tap until the player has seen all its results. */
interface Draw {
  /** The response and the updated record arrive in any order, and are shown together. */
  response?: DrawResponse;
  isRecordNew?: boolean;
  /** Number of results shown so far; undefined until the response and the record have arrived. */
  shownCount?: number;
  /**
   * ID of the reward at which the belt has to stop, and the number of slots that have crossed the center
   * since the reward was set.
   */
  target?: { id: number; crossings: number };
  /** The open treasury when the belt stopped; undefined while it moves. */
  treasuryAtStop?: TreasuryBarType;
  /** Called after the treasuries have changed places. */
  afterChange?: () => void;
}

interface Belt {
  slots: TreasuryRewardItem[];
  /** Index of the reward that was assigned last. */
  rewardIndex: number;
  /** Index of the slot that was started last. */
  slotIndex: number;
}

const TAG = "TreasuryMainView";
const SKIP_ANIMATION_KEY = "TREASURY_SKIP_ANI";
const GRAND_PRIZE_ID = 1;
/** Number of draws that guarantee the grand prize, if its table row doesn't specify one. */
const DEFAULT_GUARANTEE = 400;
/** Seconds until a tip says why the shop has opened. */
const TIP_DELAY_SECONDS = 0.2;
/** Seconds to wait for the updated record after a response. */
const RECORD_TIMEOUT_SECONDS = 3;
/** Maximum number of seconds for which a draw holds back pop-ups. */
const MAX_DRAW_SECONDS = 45;
/** Seconds between two steps of the animation that swaps the treasuries. */
const SWAP_STEP_SECONDS = 0.15;
const SLOT_COUNT = 6;
const START_POSITION = { x: 150, y: 20 };
/** Speed of the slots' animation. */
enum Speed {
  Idle = 0.6,
  Draw = 5,
}
/** Minimum number of slots that cross the center before the belt stops. */
const MIN_CROSSINGS = 5;
/** Seconds for which the belt stops at a reward. */
const STOP_SECONDS = 1;

/**
 * Players spend keys to draw rewards from a treasury, whose belt stops at each reward. There are two
 * treasuries, which alternate. Only the open one's belt moves.
 *
 * The steps of a draw: `clickPlay` sends the request. `onActPlay` receives the response and `updateUI` the
 * record, in any order; then `updateUIByData` starts to show the results. Each result goes through
 * `startRewardAni`, `onCenter`, `stopAt` and `resumeAfterStop`, and through `playChangeAni` if the treasuries
 * change places. `endDraw` and `popReward` finish the draw.
 */
@component("treasury_main_view")
export class TreasuryMainView extends CelebrationViewBase {
  static readonly resPath = "prefab/hall/celebration/treasury/treasury_main_view";
  static override readonly values = ["rewardPrefab"];

  declare rewardPrefab: Prefab;
  @ncg({ path: "pool", type: TreasuryPoolView }) pool: TreasuryPoolView;
  @ncg("total.draws:lab") total: Label;
  @ncg({ path: "prize.text:ric", type: "RichText" }) prizeLabel: RichText;
  @ncg({ path: "vaults.common", type: TreasuryVault }) commonVault: TreasuryVault;
  @ncg({ path: "vaults.super", type: TreasuryVault }) superVault: TreasuryVault;
  @ncg({ path: "vaults.super", type: "Animation" }) superClips: Animation;
  @ncg("change:ske") change: Skeleton;
  @ncg({ path: "one.face.cost", comp: CommonItemCostView, type: CommonItemCostView })
  oneCost: CommonItemCostView;
  @ncg({ path: "ten.face.cost", comp: CommonItemCostView, type: CommonItemCostView })
  tenCost: CommonItemCostView;
  @ncg({ path: "skip_row.skip", type: "Toggle" }) skip: Toggle;

  private currentBarType: TreasuryBarType = 1;
  /** Number of draws whose result the player has seen. */
  private drawCount = 0;
  private draw: Draw | undefined = undefined;
  private readonly belts = new Map<TreasuryBarType, Belt>();

  override onLoad() {
    super.onLoad();
    messageManager.listen(ClientProtocols.BaoKuDraw, this.onActPlay, this);
    Notifier.listen(GameEventType.TREASURY_DATA_REFRESH, this.updateUI, this);
    TreasuryData.asyncLocalHistory();
  }

  override initComplete() {
    BIlog.ga(GAEvent.c_enter_baoku, { stage: GAPropValue.start });
    this.pool.updateView();
    this.commonVault.nextLabel.text = "i18n_11925(i18n_11924)";
    this.superVault.nextLabel.text = "i18n_11925(i18n_11923)";
    const { itemID: itemId } = this.data;
    this.oneCost.initParams({ itemId, costCount: 1 });
    this.tenCost.initParams({ itemId, costCount: 10 });
    this.change.node.active = false;
    this.initUI();
    this.createRewardContent(this.commonVault.area, TreasuryBarType.common);
    this.createRewardContent(this.superVault.area, TreasuryBarType.super);
    this.refreshSkip();
  }

  override onShow() {
    this.showRecord();
  }

  /** Shows the rewards right away if the page closes during a draw, as when the next run starts. */
  override onDisable() {
    super.onDisable();
    const { draw } = this;
    if (!draw) return;
    this.stopDraw();
    showDrawnRewards(draw.response);
  }

  // Display

  /** Shows the treasury as it is in the player's record. */
  private showRecord() {
    TreasuryData.asyncLocalHistory();
    this.change.node.active = false;
    this.initUI();
    Notifier.trigger(GameEventType.TREASURY_REWARD_REFRESH);
  }

  private initUI() {
    this.drawCount = TreasuryData.getConsumeItemCnt();
    this.refreshProgress();
    this.showContent(this.currentBarType);
  }

  private getVault(barType: TreasuryBarType) {
    return barType === TreasuryBarType.super ? this.superVault : this.commonVault;
  }

  private showContent(barType: TreasuryBarType) {
    for (const type of [TreasuryBarType.common, TreasuryBarType.super])
      this.getVault(type).node.scale = Number(type === barType);
  }

  /** Updates the progress to the results that the player has seen so far. */
  private refreshBarType() {
    const { cfg, count } = TreasuryData.getCurBarType(this.drawCount);
    // Only update the bar of the treasury that was open before. If the other one has opened,
    // `playProgressAni` or `refreshProgress` updates its bar.
    if (cfg.barType === this.currentBarType) this.getVault(cfg.barType).showDrawProgress(count, cfg.setTimes);
    this.currentBarType = cfg.barType;
    this.total.text = `i18n_11929(${this.drawCount})`;
  }

  private refreshProgress() {
    this.refreshBarType();
    const { cfg, count } = TreasuryData.getCurBarType(this.drawCount);
    this.getVault(cfg.barType).showDrawProgress(count, cfg.setTimes);
    this.refreshDrawTitle();
  }

  /** Shows the number of draws until the grand prize is guaranteed. */
  private refreshDrawTitle() {
    const { Guaranteed = [], ItemId = 0 } = TreasuryData.getRewardConfigByID(GRAND_PRIZE_ID) ?? {};
    const limit = Number(Guaranteed[0]?.split(":")[1]) || DEFAULT_GUARANTEE;
    const remaining = limit - TreasuryData.getConsumeItemCnt();
    const isOpen =
      Guaranteed.length > 0 && remaining > 0 && TreasuryData.getRewardHistory(GRAND_PRIZE_ID) <= 0;
    this.prizeLabel.text = isOpen ? `i18n_13328(${getItemRow(ItemId)?.name},${remaining})` : "";
  }

  // The belts

  private createRewardContent(area: Node, pool: TreasuryBarType) {
    const belt: Belt = { slots: [], rewardIndex: -1, slotIndex: 0 };
    this.belts.set(pool, belt);
    for (let i = 0; i < SLOT_COUNT; i++) {
      const slot = GF.addScriptComponent(GF.instantiate(this.rewardPrefab), TreasuryRewardItem);
      area.addChild(slot.node);
      slot.node.setPosition(START_POSITION.x, START_POSITION.y);
      slot.setCenterEvent(() => this.onCenter(slot, pool));
      slot.setHideEvent(() => pool === this.currentBarType && this.updateOneAniReward(slot, pool));
      if (i === 0 && pool === this.currentBarType) slot.animation.play();
      slot.animation.speed = Speed.Idle;
      belt.slots.push(slot);
      this.updateOneAniReward(slot, pool);
    }
  }

  /** Assigns a slot the next reward that can still be won. */
  private updateOneAniReward(slot: TreasuryRewardItem, pool: TreasuryBarType) {
    const belt = this.belts.get(pool);
    const rewards = this.getBeltRewards(pool);
    if (!belt || rewards.length === 0) return;
    belt.rewardIndex = (belt.rewardIndex + 1) % rewards.length;
    slot.updateView(belt.rewardIndex, rewards[belt.rewardIndex]);
  }

  /**
   * Returns the remaining rewards of a treasury. Always includes the reward at which the belt has to stop,
   * because it would never stop otherwise.
   */
  private getBeltRewards(pool: TreasuryBarType): TreasuryReward[] {
    const rewards = TreasuryData.getRemainReward(pool);
    const target = this.draw?.target?.id;
    if (!target || rewards.some(({ ID }) => ID === target)) return rewards;
    const text = `not find reward ID=>${target}，${this.drawCount + 1}draw!，Please open the log contact technology to see`;
    Log.e(TAG, text);
    if (DEBUG_MODEL) GF.showTip(text);
    const missing = TreasuryData.getRewardConfigByID(target);
    return missing ? [...rewards, missing] : rewards;
  }

  private startNextAni(pool: TreasuryBarType) {
    const belt = this.belts.get(pool);
    if (!belt) return;
    belt.slotIndex = (belt.slotIndex + 1) % SLOT_COUNT;
    belt.slots[belt.slotIndex].animation.play();
  }

  private get animations() {
    return [...this.belts.values()].flatMap(({ slots }) => slots.map(({ animation }) => animation));
  }

  private pauseAni() {
    for (const animation of this.animations) animation.pause();
  }

  private resumeAni() {
    for (const animation of this.animations) animation.resume();
  }

  private setAniSpeed(speed: number) {
    for (const animation of this.animations) animation.speed = speed;
  }

  // A draw, until its results are shown

  @ccg([
    { node: "one", customEventData: 1 },
    { node: "ten", customEventData: 10 },
  ])
  async clickPlay(_touch: unknown, count: number) {
    if (!TreasuryData.inOpenTime()) return GF.showTip("i18n_763");
    if (GameDataPlayer.getItemCount(this.data.itemID) < count) {
      this.onClickShop();
      return this.scheduleOnce(() => GF.showTip("i18n_729"), TIP_DELAY_SECONDS);
    }
    if (this.draw) return;
    this.draw = {};
    setPopupsHeld(true);
    const response = await TreasuryData.requestPlay(count);
    // Show the results here if the page has closed. Otherwise, `onActPlay` handles all responses that come
    // from the server itself.
    if (!this.isAlive) showDrawnRewards(response);
    else if (!response || Number(response.Code) < 0) this.cancelDraw();
  }

  private onActPlay(response: DrawResponse) {
    if (response.Code) return this.cancelDraw();
    // The player isn't waiting for this result any more, so show it without the belt.
    if (!this.draw) return showDrawnRewards(response);
    this.draw.response = response;
    this.scheduleOnce(this.updateUIByData);
    this.scheduleOnce(this.onRecordTimeout, RECORD_TIMEOUT_SECONDS);
  }

  private updateUI() {
    if (!this.draw) return this.showRecord();
    this.draw.isRecordNew = true;
    this.scheduleOnce(this.updateUIByData);
  }

  private onRecordTimeout() {
    if (this.draw) this.draw.isRecordNew = true;
    this.updateUIByData();
  }

  private updateUIByData() {
    const { draw } = this;
    if (!draw?.isRecordNew || !draw.response || draw.shownCount !== undefined) return;
    this.unschedule(this.onRecordTimeout);
    draw.shownCount = 0;
    if (this.skip.isChecked) this.skipAnimation();
    else this.startRewardAni();
  }

  private skipAnimation() {
    const previousBarType = this.currentBarType;
    this.drawCount = TreasuryData.getConsumeItemCnt();
    TreasuryData.asyncLocalHistory();
    this.refreshBarType();
    if (previousBarType === this.currentBarType) this.endDraw();
    else
      this.playChangeAni(this.currentBarType, () => {
        this.startNextAni(this.currentBarType);
        this.endDraw();
      });
    Notifier.trigger(GameEventType.TREASURY_REWARD_REFRESH);
  }

  // Stops at the results

  /** Makes the belt stop at the next result. Skips rewards that are missing in the table. */
  private startRewardAni() {
    const { draw } = this;
    if (!draw) return;
    const { response, shownCount = 0 } = draw;
    const results = response?.Data ?? [];
    const nextIndex = results.findIndex(([id], i) => i >= shownCount && TreasuryData.getRewardConfigByID(id));
    if (nextIndex < 0) {
      this.drawCount += results.length - shownCount;
      return this.endDraw();
    }
    this.drawCount += nextIndex - shownCount;
    draw.shownCount = nextIndex + 1;
    draw.target = { id: results[nextIndex][0], crossings: 0 };
    this.setAniSpeed(Speed.Draw);
    // Block the input again, because the celebration's main window unblocks it after a while.
    Notifier.trigger(GameEventType.CELE_SHOW_MASK, true);
  }

  private onCenter(slot: TreasuryRewardItem, pool: TreasuryBarType) {
    if (!this.isAlive || pool !== this.currentBarType) return;
    const { draw } = this;
    const target = draw?.target;
    if (target && ++target.crossings >= MIN_CROSSINGS && slot.getDataID() === target.id)
      this.stopAt(slot, target.id, draw);
    else this.startNextAni(pool);
  }

  private stopAt(slot: TreasuryRewardItem, id: number, draw: Draw) {
    Log.d(TAG, "stopped at reward", id);
    this.pauseAni();
    slot.node.setPosition(0, 0);
    slot.playRewardAni();
    TreasuryData.setLocalHistory(id);
    draw.target = undefined;
    draw.treasuryAtStop = this.currentBarType;
    this.drawCount++;
    this.refreshBarType();
    Notifier.trigger(GameEventType.TREASURY_REWARD_REFRESH);
    this.scheduleOnce(this.resumeAfterStop, STOP_SECONDS);
  }

  private resumeAfterStop() {
    const { draw, currentBarType } = this;
    if (!draw) return;
    const needsSwap = draw.treasuryAtStop !== currentBarType;
    draw.treasuryAtStop = undefined;
    if (needsSwap) this.playChangeAni(currentBarType, () => this.continueRewardAni());
    else this.continueRewardAni();
  }

  private continueRewardAni() {
    this.resumeAni();
    Log.d(TAG, "开始下一个动画", this.currentBarType);
    this.startNextAni(this.currentBarType);
    this.startRewardAni();
  }

  // Swap of the treasuries

  /** Plays the animation that swaps the treasuries. */
  private playChangeAni(barType: TreasuryBarType, then: () => void) {
    if (this.draw) this.draw.afterChange = then;
    this.change.node.active = true;
    this.change.play("animation").onComplete = () => this.playProgressAni(barType);
  }

  /** Shows a full bar on the treasury that closes, and the current progress on the one that opens. */
  private playProgressAni(barType: TreasuryBarType) {
    const { cfg, count } = TreasuryData.getCurBarType(this.drawCount);
    const { setTimes } = TreasuryData.getCurBarType(this.drawCount - 1).cfg;
    this.getVault(barType).showDrawProgress(count, cfg.setTimes);
    this.getVault(
      barType === TreasuryBarType.super ? TreasuryBarType.common : TreasuryBarType.super,
    ).showDrawProgress(setTimes, setTimes);
    this.scheduleOnce(this.swapVaults, SWAP_STEP_SECONDS);
  }

  private swapVaults() {
    if (!this.draw?.afterChange) return;
    this.change.node.active = false;
    const isSuper = this.currentBarType === TreasuryBarType.super;
    this.getVault(this.currentBarType).node.scale = isSuper ? 1.5 : 1;
    this.superVault.node.once("finished", this.endChange, this);
    this.superClips.play(isSuper ? "baoku_gaoji_scle_chuxian" : "baoku_gaoji_scle_xiaoshi");
  }

  private endChange() {
    const { draw } = this;
    const afterChange = draw?.afterChange;
    if (!afterChange) return;
    draw.afterChange = undefined;
    this.showContent(this.currentBarType);
    afterChange();
  }

  // End of a draw

  /** Shows the rewards in a window, after the belt has stopped at each of them or was skipped. */
  private endDraw() {
    this.resetDraw();
    this.refreshProgress();
    this.popReward();
  }

  private popReward() {
    const { draw } = this;
    if (!draw) return;
    const { response } = draw;
    draw.response = undefined;
    showDrawnRewards(response, () => {
      this.draw = undefined;
    });
  }

  /** Ends a draw in which nothing was drawn, or whose result is unknown. */
  private cancelDraw() {
    this.stopDraw();
    this.showRecord();
  }

  private stopDraw() {
    this.resetDraw();
    this.draw = undefined;
    setPopupsHeld(false);
  }

  /** Makes the belt move on as if nothing had been drawn. */
  private resetDraw() {
    const { draw } = this;
    if (draw?.treasuryAtStop !== undefined) {
      // Go back to the treasury that was open, because the treasuries haven't changed places yet.
      this.currentBarType = draw.treasuryAtStop;
      this.startNextAni(this.currentBarType);
      draw.treasuryAtStop = undefined;
    }
    if (draw) draw.target = undefined;
    this.unschedule(this.resumeAfterStop);
    this.resumeAni();
    this.setAniSpeed(Speed.Idle);
  }

  // Other buttons

  @ccg("shop")
  override onClickShop() {
    super.onClickShop();
  }

  @ccg("odds")
  onClickProb() {
    openWindow("treasury_all_reward_window", this.currentBarType);
  }

  @ccg("skip_row.skip")
  onClickSkip() {
    core.Storage.setItem(SKIP_ANIMATION_KEY, this.skip.isChecked ? "1" : "0");
  }

  private refreshSkip() {
    this.skip.setQuietly(Number(core.Storage.getItem(SKIP_ANIMATION_KEY, "0")) > 0);
  }
}

/** Shows the rewards at which the belt stopped, then those from chests and full bars. */
function showDrawnRewards(
  { Data = [], ExtReward: extras = {} }: Partial<DrawResponse> = {},
  then?: () => void,
) {
  const rewards = Data.flatMap(([id, flash]) => {
    const row = TreasuryData.getRewardConfigByID(id);
    return row ? [{ item: row.ItemId, count: row.Count, flash: Boolean(flash) }] : [];
  });
  const callback = () => {
    then?.();
    setPopupsHeld(false);
    if (Object.keys(extras).length > 0) showCelebrationRewards(extras);
  };
  if (rewards.length > 0) openWindow("treasury_show_reward_window", { rewards, callback });
  else callback();
}

/**
 * Blocks or unblocks the input and popups. They are blocked during a draw, because a popup could reveal the
 * reward before the treasury's belt stops at it.
 */
function setPopupsHeld(isHeld: boolean) {
  Notifier.trigger(GameEventType.CELE_SHOW_MASK, isHeld);
  holdPopups("result", isHeld ? MAX_DRAW_SECONDS : 0);
}
