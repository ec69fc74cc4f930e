import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_DAY_SEC, TIME_ONE_HOUR_SEC, TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { subscribeToTables } from "#scripts/commons/start/subscribe_to_tables";
import { ActTimeData } from "#scripts/game_data/activities/act_time_data";
import { ActivityData } from "#scripts/game_data/activities/activity_data";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { ConfigArrayData } from "#scripts/game_data/tables/config_data";
import type { LoadedTables, TableRow } from "#scripts/game_data/tables/table_rows";
import { ActivityType, ActTimeType } from "#scripts/global/definitions/game_enums";

const TABLES = [
  "UltimateAdventurerConfigData",
  "UltimateAdventurerRewardConfigData",
  "UltimateAdventurerStageConfigData",
] as const;

/** Row of `GlobalConfigData`: hours for which the event is announced before it begins. */
const WARM_UP_ROW = 8000015;
/** Row of `GlobalConfigData`: start of the first season. */
const FIRST_SEASON_ROW = 8000024;
/** Row of `GlobalConfigData`: minimum age of a server that takes part, in hours. */
const SERVER_AGE_ROW = 8000026;

const NO_STAGE = -1;

/**
 * Timing of a season: stages that follow one another, then a long break. Times are in seconds unless stated
 * otherwise.
 */
export abstract class AdventurerSeason extends ActivityData {
  override activityType = ActivityType.UltimateAdventurer;
  protected acts = new ConfigArrayData<TableRow<"UltimateAdventurerConfigData">>();
  protected rankRewards = new ConfigArrayData<TableRow<"UltimateAdventurerRewardConfigData">>();
  protected stages = new ConfigArrayData<TableRow<"UltimateAdventurerStageConfigData">>();
  /** Start of the season in the last response; 0 before that. */
  protected startTime = 0;
  /** ID of the season's row in `UltimateAdventurerConfigData`, from the last response; 0 before that. */
  protected actId = 0;

  constructor() {
    super();
    subscribeToTables(this, TABLES, this.onTablesLoaded);
  }

  // The current season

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

  getStageCfg(stage = this.getAdventurerStage()) {
    return this.stages.getOne(stage);
  }

  // Stages

  /**
   * Returns the start of the season. Until the server has sent it, returns the start of the very first
   * season.
   */
  getBeginTime() {
    const first = ConfigLoad.GlobalConfigData.getString(FIRST_SEASON_ROW);
    return Math.max(this.startTime, this.record?.StartTime ?? 0) || ServerTime.getTimeStampByDate(first);
  }

  getStageStartTime(stage: number) {
    return this.getEndOfStages(this.stageIds.slice(0, -1).filter((id) => id < stage));
  }

  /** End time of a stage; by default, of the last stage in which points count. */
  getStageEndTime(stage = this.stageIds.at(-2) ?? NO_STAGE) {
    return this.getEndOfStages(this.stageIds.filter((id) => id <= stage));
  }

  /**
   * Returns the ID of the current stage, or of the first one before the season begins. -1 after the break,
   * until the next season is known.
   */
  getAdventurerStage() {
    return this.stageIds.find((id) => this.nowSeconds < this.getStageEndTime(id)) ?? NO_STAGE;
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

  /** Returns the number of whole days since the season began. */
  getActDay() {
    return Math.floor((this.nowSeconds - this.getBeginTime()) / TIME_ONE_DAY_SEC);
  }

  // Conditions that open the event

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

  /** Whether the server is too new even for the announcement of the season. */
  getServerLimit() {
    return this.serverAgeHours < this.getServerLimitTime() - this.getWarmTime();
  }

  override isTimeOpen() {
    const isNear = this.getBeginTime() - this.nowSeconds < this.getWarmTime() * TIME_ONE_HOUR_SEC;
    return isNear && !this.getServerLimit();
  }

  /**
   * Whether the announcement is shown instead of the season: before it, in the break after it, and on new
   * servers.
   */
  isWarmUp() {
    const isYoung = this.serverAgeHours < this.getServerLimitTime();
    return this.getBeginTime() >= this.nowSeconds || isYoung || this.isInOffSeason();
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

  /**
   * The season in the player's record. The server updates it when a season begins, but only once the player
   * has unlocked the event.
   */
  private get record() {
    return GameDataPlayer.getGamePlayer()?.ActivityManager?.AdventurerActManager;
  }

  /** IDs of the stages in order. The last one is the break. */
  private get stageIds(): readonly number[] {
    return this.getAdventurerActCfg()?.StageGroup ?? [];
  }

  private get nowSeconds() {
    return ServerTime.getServerTimeMS() / TIME_ONE_SEC;
  }

  private get serverAgeHours() {
    return (this.nowSeconds - this.getServerOpenTime() / TIME_ONE_SEC) / TIME_ONE_HOUR_SEC;
  }

  private getEndOfStages(stages: readonly number[]) {
    const hours = stages.reduce((sum, id) => sum + (this.stages.getOne(id)?.StageTime ?? 0), 0);
    return this.getBeginTime() + hours * TIME_ONE_HOUR_SEC;
  }

  private onTablesLoaded(tables: LoadedTables) {
    this.acts = new ConfigArrayData(tables.UltimateAdventurerConfigData);
    this.rankRewards = new ConfigArrayData(tables.UltimateAdventurerRewardConfigData);
    this.stages = new ConfigArrayData(tables.UltimateAdventurerStageConfigData);
  }
}
