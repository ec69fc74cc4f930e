import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { sortClaimableTasksFirst, type TaskRow } from "#scripts/commons/rewards/offered_tasks";
import { findGift, isGiftLeft } from "#scripts/commons/shop/gifts";
import type { AdventurerRankInfo } from "#scripts/entity/adventurer_records";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameObjectMap } from "#scripts/entity/game_map";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataExchange } from "#scripts/game_data/gamedata_exchange";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { isInRankRange } from "#scripts/game_data/tables/rank_ranges";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { sendRequest } from "#scripts/protocol/send_request";
import { AdventurerSeason } from "./adventurer_season";
import "./adventurer_settings";

type ResponseTo<Name extends Parameters<typeof sendRequest>[0]> = Awaited<
  ReturnType<typeof sendRequest<Name>>
>;

/** Row of `GlobalConfigData` with the item ID of the points that players earn in the stages. */
const STAGE_POINTS_ROW = 8000025;
/** Row of `GlobalConfigData` with the item ID of the points that players get for tasks. */
const TASK_POINTS_ROW = 8000033;

/** A season of stages in which players compete for points. Each stage has its own ways to earn them. */
export class UltimateAdventurerDataClass extends AdventurerSeason {
  override lock = "ultimateAdventurer2";
  override gOpenId = 8000029;
  /** The stage that the player is viewing. */
  onClickStage = -1;
  /**
   * Whether a daily task was claimed. The list of tasks is then rebuilt once the player's record has changed.
   */
  onClickDailyTask = false;
  /**
   * Whether a task of a stage was claimed. The list of tasks is then rebuilt once the player's record has
   * changed.
   */
  onClickTargetTask = false;
  /** The player's rank, from 1; -1 if they aren't ranked. */
  myRank = -1;
  /** Start of the season to which the ranking belongs. */
  rankedSeasonStart = 0;
  private ranking: GameObjectMap<AdventurerRankInfo> | undefined = undefined;
  private freeGift = 0;

  constructor() {
    super();
    messageManager.listen(ClientProtocols.GetAdventurerInfo, this.onInfo, this);
    messageManager.listen(ClientProtocols.GetAdventurerRank, this.onRank, this);
    const { TASK_GETREWARD_UPDATE, TASK_COUNT_UPDATE, FREE_DIAMOND_REDPOINT } = GameEventType;
    for (const event of [TASK_GETREWARD_UPDATE, TASK_COUNT_UPDATE, FREE_DIAMOND_REDPOINT])
      Notifier.listen(event, this.checkRed, this);
  }

  override isOpen() {
    return !SystemInfo.closeUltimateAdventurer && super.isOpen();
  }

  override onTimeHourLy() {
    super.onTimeHourLy();
    this.checkRed();
  }

  onActOpenStateChange() {}

  /**
   * Requests the season and its ranking, then opens the season's window, or the announcement if the season
   * isn't running. Opens nothing if a request fails.
   */
  showWindow() {
    if (!this.isTimeOpen()) return undefined;
    ViewFactory.closeWindow("banner_list_window");
    return runExclusively(this, async () => {
      for (const request of [this.getActInfo, this.getRankInfo]) {
        const { Code = 0 } = await request();
        if (Code < 0) return;
      }
      scheduler.once(this, this.openFirstScreen);
    });
  }

  getActInfo = () => sendRequest("GetAdventurerInfo");
  getRankInfo = () => sendRequest("GetAdventurerRank");

  // Points and ranks

  get myScore() {
    return [this.getItemId(), this.getItemId2()].reduce(
      (sum, item) => sum + GameDataPlayer.getItemCount(item),
      0,
    );
  }

  getItemId() {
    return ConfigLoad.GlobalConfigData.getInt(STAGE_POINTS_ROW);
  }

  getItemId2() {
    return ConfigLoad.GlobalConfigData.getInt(TASK_POINTS_ROW);
  }

  getRankList(): AdventurerRankInfo[] {
    return (this.ranking?.values() ?? []).sort((a, b) => Number(b.Score) - Number(a.Score));
  }

  getRankRewardByActId(act = this.getAdventurerActId()) {
    return this.rankRewards.getArray().filter(({ ActId }) => ActId === act);
  }

  getInRankCfg(rank = this.myRank) {
    return this.getRankRewardByActId().find(({ Ranking }) => isInRankRange(Ranking, rank));
  }

  /** Returns a text with the number of points that the player needs for a rank. */
  getRankHint() {
    return `i18n_13959(${this.getAdventurerActCfg()?.RankScoreLimit ?? 0})`;
  }

  // Tasks

  getDailyTasks() {
    return this.getPoolTasks(this.getAdventurerActCfg()?.DayTaskGroup[this.getActDay()]);
  }

  getTargetTasks(stage = this.getAdventurerStage()) {
    return this.getPoolTasks(this.getStageCfg(stage)?.TargetGroup);
  }

  getEventTasks(stage: number) {
    return this.getStageCfg(stage)?.EventDes.split(",") ?? [];
  }

  checkCompleteTaskByStage(stage: number) {
    return this.getTargetTasks(stage).some(({ ID }) => GameDataTask.isClaimable(ID));
  }

  /** ID of the exchange that gives the daily free pack, if there is one. */
  getFreeGift() {
    this.freeGift ||= findGift(this.activityType)?.ID ?? 0;
    return this.freeGift || undefined;
  }

  isFreeGiftRed() {
    return isGiftLeft(GameDataExchange.getExchangeConfig(this.getFreeGift() ?? 0));
  }

  checkRed() {
    // Wait for the tables, because task counts may change before they have loaded.
    if (!ConfigLoad.TaskConfigData || !GameDataPlayer.getGamePlayer()) return;
    const isRunning = this.isOpen() && !this.isWarmUp();
    const stages = this.getAdventurerActCfg()?.StageGroup.slice(0, -1) ?? [];
    const badges = RedDotSystem.getInstance();
    const show = (key: string, isLit: () => boolean) => badges.setRedDot(key, isRunning && isLit());
    show(RedDotKey.AdventurerStageTask, () => stages.some((stage) => this.checkCompleteTaskByStage(stage)));
    show(RedDotKey.AdventurerDailyTask, () =>
      this.getDailyTasks().some(({ ID }) => GameDataTask.isClaimable(ID)),
    );
    show(RedDotKey.AdventurerFreeGift, () => this.isFreeGiftRed());
  }

  private getPoolTasks(pool: number | undefined): TaskRow[] {
    const type = pool && ConfigLoad.TaskPoolConfigData.getField(pool, "unitId");
    if (!type) return [];
    return sortClaimableTasksFirst(ConfigLoad.TaskConfigData.getTasksByType(type)[pool] ?? []);
  }

  private openFirstScreen() {
    openWindow(this.isWarmUp() ? "ultimate_adventurer_warm_up" : "ultimate_adventurer_window");
    Log.d("[UltimateAdventurer]", "request info success");
  }

  private onInfo(response: ResponseTo<"GetAdventurerInfo">) {
    if (response.Code) return Log.e("[UltimateAdventurer]", "loading the season failed:", response);
    this.startTime = response.StartTime ?? 0;
    this.actId = response.ActId ?? 0;
    this.checkRed();
  }

  private onRank({ Code, RankInfo, RankIndex }: ResponseTo<"GetAdventurerRank">) {
    if (Code) return;
    this.ranking = new GameObjectMap(GameEntity.AdventurerRankInfo);
    this.ranking.MsgReadFromBuffer(RankInfo);
    this.myRank = RankIndex || -1;
    this.rankedSeasonStart = this.getBeginTime();
  }
}

export const UltimateAdventurerData = new UltimateAdventurerDataClass();

bus.setModule("UltimateAdventurerData", UltimateAdventurerData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    UltimateAdventurerData: UltimateAdventurerDataClass;
  }
}
