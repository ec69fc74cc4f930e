import { component } from "#engine/component";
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
import { CommonItemCostView } from "#scripts/commons/goods/common_item_cost_view";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { TreasuryBarType } from "#scripts/game_data/rules/treasury_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { getItemRow } from "#scripts/global/items/item_rows";
import { openWindow } from "#scripts/global/windows/open_window";
import { holdPopups } from "#scripts/global/windows/popup_queue";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { showCelebrationRewards } from "../celebration_view_base";
import { type DrawResponse, TreasuryBelt } from "./treasury_belt";
import { TreasuryData } from "./treasury_data";
import { TreasuryPoolView } from "./treasury_pool_view";
import { TreasuryVault } from "./treasury_vault";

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

/**
 * Players spend keys to draw rewards from a treasury, whose belt stops at each reward.
 *
 * The steps of a draw: `clickPlay` sends the request. `onActPlay` receives the response and `updateUI` the
 * record, in any order; then `updateUIByData` starts to show the results. Each result goes through
 * `startRewardAni`, `onCenter`, `stopAt` and `resumeAfterStop`, and through `playChangeAni` if the treasuries
 * change places. `endDraw` and `popReward` finish the draw.
 */
@component("treasury_main_view")
export class TreasuryMainView extends TreasuryBelt {
  static readonly resPath = "prefab/hall/celebration/treasury/treasury_main_view";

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

  override onLoad() {
    super.onLoad();
    messageManager.listen(ClientProtocols.BaoKuDraw, this.onActPlay, this);
    Notifier.listen(GameEventType.TREASURY_DATA_REFRESH, this.updateUI, this);
    TreasuryData.asyncLocalHistory();
  }

  /** Shows the rewards right away if the page closes during a draw, as when the next run starts. */
  override onDisable() {
    super.onDisable();
    const { draw } = this;
    if (!draw) return;
    this.stopDraw();
    showDrawnRewards(draw.response);
  }

  override onShow() {
    this.showRecord();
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

  private getVault(barType: TreasuryBarType) {
    return barType === TreasuryBarType.super ? this.superVault : this.commonVault;
  }

  // Display

  private initUI() {
    this.drawCount = TreasuryData.getConsumeItemCnt();
    this.refreshProgress();
    this.showContent(this.currentBarType);
  }

  private showContent(barType: TreasuryBarType) {
    for (const type of [TreasuryBarType.common, TreasuryBarType.super])
      this.getVault(type).node.scale = Number(type === barType);
  }

  protected override refreshBarType() {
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

  // Buttons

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

  /** Shows the treasury as it is in the player's record. */
  private showRecord() {
    TreasuryData.asyncLocalHistory();
    this.change.node.active = false;
    this.initUI();
    Notifier.trigger(GameEventType.TREASURY_REWARD_REFRESH);
  }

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

  // Results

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

  /** Plays the animation that swaps the treasuries. */
  protected override playChangeAni(barType: TreasuryBarType, then: () => void) {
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

  protected override endDraw() {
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
