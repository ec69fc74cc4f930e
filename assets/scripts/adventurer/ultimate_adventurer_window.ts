import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Prefab } from "#engine/prefab";
import type { TouchEvent } from "#engine/touch";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { listenToLateEvent, type WindowNotice } from "#scripts/client_core/modules/late_bound_events";
import { Log } from "#scripts/client_core/reports/log";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { Timestamp } from "#scripts/client_core/time/time_type";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { showBadges } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { showItems } from "#scripts/commons/goods/show_items";
import { ShopData } from "#scripts/commons/shop/shop_data";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { RewardItemFactory } from "#scripts/global/items/reward_item_factory";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { openWindow } from "#scripts/global/windows/open_window";
import { Page } from "#scripts/global/windows/page";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { openExchangeShop, openHelp } from "./season_windows";
import { ENDED_TEXT, getStageState } from "./stage_state";
import { StageTabs } from "./stage_tabs";
import { UltimateAdventurerData as data } from "./ultimate_adventurer_data";

/** Windows in which players can earn points. When one closes, the ranking is requested again. */
const SCORING_WINDOWS = ["artifact_forge_window", "wing_draw_window"];
/** Windows that close when the break begins, because it has no tasks and no products. */
const SEASON_WINDOWS = ["ultimate_adventurer_task_window", "ultimate_adventurer_shop_window"] as const;
const NOT_RANKED_TEXT = "i18n_876";
/** Minimum delay between two requests for the next season, in seconds. */
const MIN_RETRY_SECONDS = 5;
/** Maximum delay between two requests for the next season, in seconds. */
const MAX_RETRY_SECONDS = 60;

const formatDay = (seconds: number) => ServerTime.formatTime("YYYY/MM/DD", Timestamp.createWithS(seconds));

/** Shows the season while its stages are running. */
@component("ultimate_adventurer_window")
export class UltimateAdventurerWindow extends Page {
  static readonly resPath = "prefab/hall/activity/ultimate_adventurer/ultimate_adventurer_window";
  static override readonly values = ["targetPre", "rankPre"];

  @ncg("season.dates:lab") datesLabel: Label;
  @ncg("season.time.time:lab") seasonTimeLabel: Label;
  @ncg("season.hint:lab") rankHintLabel: Label;
  @ncg("own.score:lab") scoreLabel: Label;
  @ncg("own.rank:lab") rankLabel: Label;
  @ncg("own.items") winnerRewards: Node;
  @ncg("doors.daily.inner:but.redpoint") dailyBadge: Node;
  @ncg("doors.shop.inner:but.redpoint") shopBadge: Node;
  @ncg({ path: "tabs", type: StageTabs, comp: StageTabs }) tabs: StageTabs;
  @ncg("board.stage:lab") stageNameLabel: Label;
  @ncg("board.state:lab") stateLabel: Label;
  @ncg("board.way:lab") hintLabel: Label;
  @ncg({ path: "board.list", type: "common_table_view" }) list: CommonTableView;
  @ncg("board.empty") empty: Node;
  @ncg("board.empty.text:lab") emptyText: Label;
  declare targetPre: Prefab;
  declare rankPre: Prefab;
  private shownSeasonStart = 0;
  private retrySeconds = MIN_RETRY_SECONDS;
  private secondsWaited = 0;

  override onLoad() {
    super.onLoad();
    showBadges({
      [RedDotKey.AdventurerDailyTask]: this.dailyBadge,
      [RedDotKey.AdventurerFreeGift]: this.shopBadge,
    });
    Notifier.listen(GameEventType.TASK_GETREWARD_UPDATE, this.onClaimed, this);
    Notifier.listen(GameEventType.GAME_DATA_USER, this.onItemChanged, this);
    messageManager.listen(ClientProtocols.GetAdventurerRank, this.onRanking, this);
    listenToLateEvent("WINDOW_CLOSE", this.onWindowClose, this);
  }

  override onShow() {
    this.showSeason();
    // Request the ranking if it is still that of the previous season.
    if (data.rankedSeasonStart !== this.shownSeasonStart) void data.getRankInfo();
    this.setTimer(1, this.tick);
  }

  override onClose() {
    RewardItemFactory.putFromParent(this.winnerRewards);
  }

  // Navigation

  @ccg(StageTabs.tabIndexes.map((tab) => ({ node: `tabs.Toggle${tab + 1}`, customEventData: tab })))
  onClickTab(_event: unknown, tab: number) {
    if (this.tabs.selectTab(tab)) this.showStage();
  }

  @ccg("doors.daily.inner:but")
  onClickDaily() {
    openWindow("ultimate_adventurer_task_window");
  }

  @ccg("doors.ranking.inner:but")
  onClickRanking() {
    openWindow("ultimate_adventurer_rank_window");
  }

  @ccg("doors.shop.inner:but")
  onClickShop() {
    // Leave out packs that the player can't buy yet, because each needs some progress on the main line.
    const products = ShopData.getProductBuyId(data.getStageCfg()?.StageStore ?? []).filter(
      ShopData.bShowProduct,
    );
    openWindow("ultimate_adventurer_shop_window", { products, freeGifts: [data.getFreeGift()] });
  }

  @ccg("doors.event.inner:but")
  onClickEvent() {
    openWindow("ultimate_adventurer_event_window");
  }

  @ccg("doors.exchange.inner:but")
  onClickExchange() {
    openExchangeShop();
  }

  @ccg(["own.icon:but", "board.icon:but"])
  onClickPoints({ target }: TouchEvent) {
    getFeature("GameDataManager").clickItemIntroduce(data.getItemId(), target);
  }

  @ccg("top.help:but")
  onClickHelp() {
    openHelp();
  }

  // Drawing

  private showSeason() {
    this.shownSeasonStart = data.getBeginTime();
    this.tabs.init();
    this.showStage();
    this.showOwnRank();
    this.datesLabel.text = `${formatDay(data.getBeginTime())}-${formatDay(data.getStageEndTime())}`;
    showItems(this.winnerRewards, data.getInRankCfg(1)?.Items.split(";") ?? [], { scale: 0.66 });
  }

  private showOwnRank() {
    this.scoreLabel.text = `${data.myScore}`;
    this.rankLabel.text = data.myRank < 0 ? NOT_RANKED_TEXT : `${data.myRank}`;
    this.rankHintLabel.text = data.myRank < 0 ? data.getRankHint() : "";
  }

  private showStage() {
    const row = data.getStageCfg(data.onClickStage);
    this.stageNameLabel.text = row?.StageName ?? "";
    this.hintLabel.text = row?.ScoreDes ?? "";
    this.showList();
    this.showState();
  }

  /** Shows the tasks of the selected stage, or the ranking if it has none. */
  private showList(keepsScrollPosition = false) {
    const targets = data.getTargetTasks(data.onClickStage);
    const entries = targets.length > 0 ? targets : data.getRankList();
    this.empty.active = entries.length === 0;
    this.emptyText.text = data.getRankHint();
    this.list.setCellItemPrefab(targets.length > 0 ? this.targetPre : this.rankPre);
    this.list.createCellListByData(entries, keepsScrollPosition);
  }

  private showState() {
    const state = getStageState(data.onClickStage);
    this.stateLabel.text = `(${"left" in state ? TimeUtils.getFormatTime(state.left) : state.text})`;
  }

  // Time

  private tick() {
    if (data.getAdventurerStage() < 0) return this.pollNextSeason();
    // Start over if the next season has begun while this window was open.
    if (this.shownSeasonStart !== data.getBeginTime()) this.enterSeason();
    const secondsLeft = data.getStageStartTime(data.getOffSeasonStage()) - ServerTime.getServerTime();
    if (secondsLeft <= 0) {
      for (const window of SEASON_WINDOWS) ViewFactory.closeWindow(window);
      this.close();
      data.showWindow();
      return;
    }
    // Rebuild the list, because only tasks of the current stage have a button that opens a feature.
    if (this.tabs.showStage()) this.onNextStage();
    this.showState();
    this.seasonTimeLabel.text = TimeUtils.getFormatTime(secondsLeft);
  }

  private onNextStage() {
    this.showList();
    // Refresh the shop if it is open, because each stage has its own packs.
    if (ViewFactory.findView("ultimate_adventurer_shop_window").length > 0) this.onClickShop();
  }

  /** Requests the next season repeatedly, because the server may announce it slightly late. */
  private pollNextSeason() {
    if (this.secondsWaited === 0) Log.e(this._TAG, "no stage of the season is active");
    this.seasonTimeLabel.text = this.stateLabel.text = ENDED_TEXT;
    this.secondsWaited++;
    if (this.secondsWaited < this.retrySeconds) return;
    this.retrySeconds = Math.min(MAX_RETRY_SECONDS, 2 * this.retrySeconds);
    this.secondsWaited = 1;
    void data.getActInfo().then(() => {
      if (!this.isAlive || data.getAdventurerStage() < 0) return;
      this.retrySeconds = MIN_RETRY_SECONDS;
      this.secondsWaited = 0;
      this.enterSeason();
    });
  }

  /** Shows the new season, and requests the player's rank in it. */
  private enterSeason() {
    this.showSeason();
    void data.getRankInfo();
  }

  private onClaimed() {
    if (data.onClickTargetTask) this.showList(true);
    data.onClickTargetTask = false;
  }

  /** Shows the new number of points, and requests the player's rank, which may have changed too. */
  private onItemChanged({ itemId }: { itemId: number }) {
    if (itemId !== data.getItemId() && itemId !== data.getItemId2()) return;
    this.showOwnRank();
    this.scheduleOnce(data.getRankInfo);
  }

  private onRanking() {
    this.showOwnRank();
    if (data.getTargetTasks(data.onClickStage).length === 0) this.showList(true);
  }

  private onWindowClose({ window }: WindowNotice) {
    if (SCORING_WINDOWS.includes(window.className)) void data.getRankInfo();
  }
}
