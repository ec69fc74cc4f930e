import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_SEC, TIME_ONE_HOUR_SEC, TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { sortClaimableTasksFirst, type TaskRow } from "#scripts/commons/rewards/offered_tasks";
import { findGift, isGiftLeft } from "#scripts/commons/shop/gifts";
import { subscribeToTables } from "#scripts/commons/start/subscribe_to_tables";
import type { AdventurerRankInfo } from "#scripts/entity/adventurer_records";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameObjectMap } from "#scripts/entity/game_map";
import { ActTimeData } from "#scripts/game_data/activities/act_time_data";
import { ActivityData } from "#scripts/game_data/activities/activity_data";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataExchange } from "#scripts/game_data/gamedata_exchange";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GameDataTask } from "#scripts/game_data/gamedata_task";
import { ConfigArrayData } from "#scripts/game_data/tables/config_data";
import { isInRankRange } from "#scripts/game_data/tables/rank_ranges";
import type { LoadedTables, TableRow } from "#scripts/game_data/tables/table_rows";
import { ActivityType, ActTimeType } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { sendRequest } from "#scripts/protocol/send_request";
import "./adventurer_settings";

type ResponseTo<Name extends Parameters<typeof sendRequest>[0]> = Awaited<
  ReturnType<typeof sendRequest<Name>>
>;

const TABLES = [
  "UltimateAdventurerConfigData",
  "UltimateAdventurerRewardConfigData",
  "UltimateAdventurerStageConfigData",
] as const;

/** Row of `GlobalConfigData`: hours for which the event is announced before it begins. */
const WARM_UP_ROW = 8000015;
/** Row of `GlobalConfigData`: start of the first season. */
const FIRST_SEASON_ROW = 8000024;
/** Row of `GlobalConfigData` with the item ID of the points that players earn in the stages. */
const STAGE_POINTS_ROW = 8000025;
/** Row of `GlobalConfigData`: minimum age of a server that takes part, in hours. */
const SERVER_AGE_ROW = 8000026;
/** Row of `GlobalConfigData` with the item ID of the points that players get for tasks. */
const TASK_POINTS_ROW = 8000033;

const NO_STAGE = -1;

/**
 * A season in which players compete for points. Its stages follow one another, each with its own ways to earn
 * points, and the last one is a long break. Times are in seconds unless stated otherwise.
 */
export class UltimateAdventurerDataClass extends ActivityData {
  override activityType = ActivityType.UltimateAdventurer;
  override lock = "ultimateAdventurer2";
  override gOpenId = 8000029;
  private acts = new ConfigArrayData<TableRow<"UltimateAdventurerConfigData">>();
  private rankRewards = new ConfigArrayData<TableRow<"UltimateAdventurerRewardConfigData">>();
  private stages = new ConfigArrayData<TableRow<"UltimateAdventurerStageConfigData">>();
  /** Start of the season in the last response; 0 before that. */
  private startTime = 0;
  /** ID of the season's row in `UltimateAdventurerConfigData`, from the last response; 0 before that. */
  private actId = 0;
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
    subscribeToTables(this, TABLES, this.onTablesLoaded);
    messageManager.listen(ClientProtocols.GetAdventurerInfo, this.onInfo, this);
    messageManager.listen(ClientProtocols.GetAdventurerRank, this.onRank, this);
    const { TASK_GETREWARD_UPDATE, TASK_COUNT_UPDATE, FREE_DIAMOND_REDPOINT } = GameEventType;
    for (const event of [TASK_GETREWARD_UPDATE, TASK_COUNT_UPDATE, FREE_DIAMOND_REDPOINT])
      Notifier.listen(event, this.checkRed, this);
  }

  private onTablesLoaded(tables: LoadedTables) {
    this.acts = new ConfigArrayData(tables.UltimateAdventurerConfigData);
    this.rankRewards = new ConfigArrayData(tables.UltimateAdventurerRewardConfigData);
    this.stages = new ConfigArrayData(tables.UltimateAdventurerStageConfigData);
  }

  // Requests for the season and its ranking

  getActInfo = () => sendRequest("GetAdventurerInfo");
  getRankInfo = () => sendRequest("GetAdventurerRank");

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

  // The current season

  /**
   * The season in the player's record. The server updates it when a season begins, but only once the player
   * has unlocked the event.
   */
  private get record() {
    return GameDataPlayer.getGamePlayer()?.ActivityManager?.AdventurerActManager;
  }

  /**
   * Returns the ID of the season's table row, from the player's record or the last response, whichever is
   * newer. 1 if there is neither.
   */
  getAdventurerActId() {
    const { ActId = 0, StartTime = 0 } = this.record ?? {};
    return (StartTime > this.startTime ? ActId : this.actId) || ActId || 1;
  }

  getAdventurerActCfg(act = this.getAdventurerActId()) {
    return this.acts.getOne(act);
  }

  /**
   * Returns the start of the season. Until the server has sent it, returns the start of the very first
   * season.
   */
  getBeginTime() {
    const first = ConfigLoad.GlobalConfigData.getString(FIRST_SEASON_ROW);
    return Math.max(this.startTime, this.record?.StartTime ?? 0) || ServerTime.getTimeStampByDate(first);
  }

  /** Returns the number of whole days since the season began. */
  getActDay() {
    return Math.floor((this.nowSeconds - this.getBeginTime()) / TIME_ONE_DAY_SEC);
  }

  private get nowSeconds() {
    return ServerTime.getServerTimeMS() / TIME_ONE_SEC;
  }

  /** Creates the times on every call, because each season starts at a different time. */
  override getActTimeData() {
    const startTs = this.getBeginTime();
    const endTs = this.getStageEndTime();
    return ActTimeData.createWithTime(this.activityType, {
      timeType: ActTimeType.BEGIN_DURATION_LOOP,
      startTs,
      duration: endTs - startTs,
      endTs,
      interval: this.getStageEndTime(this.getOffSeasonStage()) - endTs,
    });
  }

  // Stages

  /** IDs of the stages in order. The last one is the break. */
  private get stageIds(): readonly number[] {
    return this.getAdventurerActCfg()?.StageGroup ?? [];
  }

  getStageCfg(stage = this.getAdventurerStage()) {
    return this.stages.getOne(stage);
  }

  /**
   * Returns the ID of the current stage, or of the first one before the season begins. -1 after the break,
   * until the next season is known.
   */
  getAdventurerStage() {
    return this.stageIds.find((id) => this.nowSeconds < this.getStageEndTime(id)) ?? NO_STAGE;
  }

  getStageStartTime(stage: number) {
    return this.getEndOfStages(this.stageIds.slice(0, -1).filter((id) => id < stage));
  }

  /** End time of a stage; by default, of the last stage in which points count. */
  getStageEndTime(stage = this.stageIds.at(-2) ?? NO_STAGE) {
    return this.getEndOfStages(this.stageIds.filter((id) => id <= stage));
  }

  private getEndOfStages(stages: readonly number[]) {
    const hours = stages.reduce((sum, id) => sum + (this.stages.getOne(id)?.StageTime ?? 0), 0);
    return this.getBeginTime() + hours * TIME_ONE_HOUR_SEC;
  }

  /** Returns the ID of the last stage, which is the break before the next season. */
  getOffSeasonStage() {
    return this.stageIds.at(-1) ?? NO_STAGE;
  }

  isInOffSeason() {
    const stage = this.getOffSeasonStage();
    return this.getStageStartTime(stage) <= this.nowSeconds && this.nowSeconds < this.getStageEndTime(stage);
  }

  isEndStage() {
    return this.isInOffSeason();
  }

  // Conditions that open the event

  override isOpen() {
    return !SystemInfo.closeUltimateAdventurer && super.isOpen();
  }

  override isTimeOpen() {
    const isNear = this.getBeginTime() - this.nowSeconds < this.getWarmTime() * TIME_ONE_HOUR_SEC;
    return isNear && !this.getServerLimit();
  }

  /** Whether the server is too new even for the announcement of the season. */
  getServerLimit() {
    return this.serverAgeHours < this.getServerLimitTime() - this.getWarmTime();
  }

  /** Number of hours for which the season is announced before it begins. */
  getWarmTime() {
    return ConfigLoad.GlobalConfigData.getInt(WARM_UP_ROW);
  }

  /** Minimum age of a server that takes part, in hours. */
  getServerLimitTime() {
    return ConfigLoad.GlobalConfigData.getInt(SERVER_AGE_ROW);
  }

  /** When the server opened, in milliseconds. */
  getServerOpenTime() {
    return GameDataPlayer.getGamePlayer()?.UgcManager?.serverOpenTime || 0;
  }

  private get serverAgeHours() {
    return (this.nowSeconds - this.getServerOpenTime() / TIME_ONE_SEC) / TIME_ONE_HOUR_SEC;
  }

  onActOpenStateChange() {}

  // The first screen

  /**
   * Whether the announcement is shown instead of the season: before it, in the break after it, and on new
   * servers.
   */
  isWarmUp() {
    const isYoung = this.serverAgeHours < this.getServerLimitTime();
    return this.getBeginTime() >= this.nowSeconds || isYoung || this.isInOffSeason();
  }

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

  private openFirstScreen() {
    openWindow(this.isWarmUp() ? "ultimate_adventurer_warm_up" : "ultimate_adventurer_window");
    Log.d("[UltimateAdventurer]", "request info success");
  }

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

  /** Returns the text keys that say how points are earned in a stage. */
  getEventTasks(stage: number) {
    return this.getStageCfg(stage)?.EventDes.split(",") ?? [];
  }

  private getPoolTasks(pool: number | undefined): TaskRow[] {
    const type = pool && ConfigLoad.TaskPoolConfigData.getField(pool, "unitId");
    if (!type) return [];
    return sortClaimableTasksFirst(ConfigLoad.TaskConfigData.getTasksByType(type)[pool] ?? []);
  }

  checkCompleteTaskByStage(stage: number) {
    return this.getTargetTasks(stage).some(({ ID }) => GameDataTask.isClaimable(ID));
  }

  // The daily free pack

  /** ID of the exchange that gives the daily free pack, if there is one. */
  getFreeGift() {
    this.freeGift ||= findGift(this.activityType)?.ID ?? 0;
    return this.freeGift || undefined;
  }

  isFreeGiftRed() {
    return isGiftLeft(GameDataExchange.getExchangeConfig(this.getFreeGift() ?? 0));
  }

  // Badges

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

  override onTimeHourLy() {
    super.onTimeHourLy();
    this.checkRed();
  }
}

export const UltimateAdventurerData = new UltimateAdventurerDataClass();

bus.setModule("UltimateAdventurerData", UltimateAdventurerData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    UltimateAdventurerData: UltimateAdventurerDataClass;
  }
}
