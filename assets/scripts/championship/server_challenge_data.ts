import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { type SentSnapshot, toSnapshot } from "#scripts/entity/tracked_object";
import { register_handler } from "#scripts/entity/watchers";
import { type ActivityRow, ConvertCfgToActTime } from "#scripts/game_data/activities/act_time_rules";
import { ActivityData } from "#scripts/game_data/activities/activity_data";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { getNextOccurrence } from "#scripts/game_data/rules/calendars";
import { CLAIMED } from "#scripts/game_data/rules/claims";
import { FIRST_GLOOP_ID } from "#scripts/game_data/rules/first_gloop";
import { getProgressRounds } from "#scripts/game_data/rules/progress_rules";
import { groupRows } from "#scripts/game_data/tables/config_data";
import { parseItems } from "#scripts/game_data/tables/items";
import { isInRankRange } from "#scripts/game_data/tables/rank_ranges";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import {
  ActivityTimeState,
  ActivityType,
  GlobalCfgId,
  RewardStatus,
} from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import type { ItemCounts } from "#scripts/protocol/message_fields";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { sendRequestWithRetry } from "#scripts/protocol/send_request_with_retry";
import "./progress_events";
import {
  compareScores,
  type RunRankEntry,
  type RunRankRow,
  toRankRow,
} from "#scripts/commons/ranks/run_ranks";
import { getStageLabels } from "./stage_labels";

const TAG = "[ServerChallengeData]";
const PODIUM_SIZE = 3;

export enum EnumServerChallengeStage {
  Bronze = 0,
  WhiteSilver = 1,
  Gold = 2,
  Daimond = 3,
}

/** A player in the ranking, with a label for the stage that they reached. */
export interface ProgressRow extends RunRankRow {
  label: string;
  updateTime: number;
  mountId: number;
}

type RewardRow = TableRow<"ProgressChampionRewardsConfigData">;

/** The New Server Race, in which players compete for progress on the main line. It has several rounds. */
export class ServerChallengeDataClass extends ActivityData {
  override activityType = ActivityType.SERVER_CHALLENGE;
  override lock = SystemTargetType.ProgressChampion;
  override gOpenId = GlobalCfgId.COMPRESS_CHAMPION;

  /** Division shown in the last ranking. */
  currentStage = 0;
  selfIdx = 0;
  selfRankData: ProgressRow | undefined = undefined;
  allRanklist: ProgressRow[] = [];
  /**
   * Last result of `isOpen`: whether the event is enabled and unlocked, and the current round or the break
   * after it hasn't ended.
   */
  isValid = false;
  hasRequest = false;
  private _rewardConfigs: Readonly<Record<string, readonly RewardRow[]>> | undefined = undefined;

  override init() {
    super.init();
    const onRound = () => {
      this.initData();
      this.notifyUpdate();
    };
    register_handler("GameProgressChampionManager", "EventId", onRound);
    register_handler("GameProgressChampionManager", "Version", onRound);
    register_handler("GameProgressChampionManager", "SegmentId", () => this.initData());
    register_handler("GameProgressChampionManager", "BlopId", () =>
      Notifier.trigger(GameEventType.PROGRESS_CHAMPION_BLOPID_CHANGE, this.record?.BlopId ?? 0),
    );
    register_handler("GameProgressChampionManager", "RewardStatus", () =>
      Notifier.trigger(GameEventType.PROGRESS_CHAMPION_REWARD_STATUS_CHANGE),
    );
  }

  override onActOpenStateChange() {
    this.notifyUpdate();
  }

  // Rounds

  /**
   * Returns the row of the player's current round, if there is one. It has all the fields from which an
   * event's times are calculated.
   */
  override getActCfgByType(): ActivityRow | undefined {
    const { EventId = 0, Version = 0 } = this.record ?? {};
    if (EventId <= 0 || Version <= 0) return undefined;
    return getRounds().find((row) => row.ActGroup === EventId && row.ActRound === Version) as
      | ActivityRow
      | undefined;
  }

  /** Calculates the times of the current round. The rounds repeat, so the first one follows the last. */
  override initActTime() {
    const time = super.initActTime();
    const row = this.getActCfgByType();
    const calendar = getProgressRounds(getRounds(), ConvertCfgToActTime);
    const round = calendar.find((each) => each.row.ID === row?.ID);
    if (!time || !round) return time;
    const { start: startTs } = getNextOccurrence(round, calendar, ServerTime.getServerTime());
    time.parse({ startTs, endTs: startTs + time.duration });
    return time;
  }

  override isOpen() {
    this.isValid = this.isgOpen() && this.isUnLock() && this.isBeforeEnd();
    return this.isValid;
  }

  override canShowEntrance() {
    return this.isOpen();
  }

  /** Does nothing, because the event's banner opens the window itself. */
  showWindow() {}

  getRankName() {
    return ConfigLoad.ProgressChampionConfigData.getOne(1)?.Name ?? "";
  }

  checkValidLife() {
    return this.roundState === ActivityTimeState.running;
  }

  /**
   * Whether no other round follows. The rounds repeat, so this is only true for players who aren't in one.
   */
  isFinalStage() {
    return this.getActCfgByType() === undefined;
  }

  /** Whether another round follows before the rounds start over. */
  checkHasNextChampion() {
    return (this.record?.Version ?? 0) < getRounds().length;
  }

  // Badges

  override isRed() {
    return this.isOpen() && (this.isNewVersion() || this.getSelfRewardStatus() === RewardStatus.CanRecevie);
  }

  getEveryDayRed() {
    const key = `progress_champion_rank_day_check_${UserInfo.playerId}`;
    return GF.isTodayCheck(key, SystemInfo.localHourRed.progressChampion);
  }

  isNewVersion() {
    return String(core.Storage.getItem(getVersionKey(), "-1")) !== this.versionText;
  }

  /** Whether this is the first call in the current round on this device. */
  checkFirst() {
    if (!this.isNewVersion()) return false;
    core.Storage.setItem(getVersionKey(), this.versionText);
    scheduler.once({}, () => this.notifyUpdate(), 0.1);
    return true;
  }

  // Ranking

  async reqRankInfo(callback: (isDone: boolean, message?: string) => void) {
    if (!this._rewardConfigs) this.onConfigLoaded();
    const { Code, Msg, RankInfo } = await sendRequestWithRetry("ProgressChampionGetRankList");
    this.hasRequest = true;
    if (Code) return callback(false, String(Msg || "i18n_1118"));
    this.currentStage = this.record?.SegmentId ?? 0;
    this.allRanklist = parseRows(RankInfo);
    this.selfRankData = this.allRanklist.find(({ isSelf }) => isSelf);
    this.selfIdx = this.selfRankData?.idx ?? 0;
    if (this.selfRankData) callback(true);
    else callback(false, "i18n_1118");
  }

  getTopPlayer() {
    return this.allRanklist.slice(0, PODIUM_SIZE);
  }

  getRankList() {
    return this.allRanklist;
  }

  getNoTopRankList() {
    return this.allRanklist.slice(PODIUM_SIZE);
  }

  // Divisions and rewards

  getSegmentConfig(division: number) {
    return ConfigLoad.ProgressChampionSegmentConfigData.getOne(division);
  }

  getCurrStageInfo(division: number) {
    return this.getSegmentConfig(division);
  }

  onConfigLoaded() {
    const rows = Object.values(ConfigLoad.ProgressChampionRewardsConfigData.getAll());
    this._rewardConfigs = groupRows(rows, "DanId");
  }

  getConfigRankRewardByStage(division: number): readonly RewardRow[] {
    if (!this._rewardConfigs) this.onConfigLoaded();
    return this._rewardConfigs?.[division] ?? [];
  }

  getRankReward(division: number, rank: number) {
    const row = this.getConfigRankRewardByStage(division).find(({ Ranking }) => isInRankRange(Ranking, rank));
    if (!row) Log.e(TAG, "no reward for division and rank:", division, rank);
    return row;
  }

  getSelfRewardInfo() {
    const row = this.getRankReward(this.currentStage, this.selfIdx + 1);
    return parseItems(row?.Items ?? "").map(({ itemId: item, count }) => ({ item, count }));
  }

  /** Status of the player's reward, which can be claimed in the break after the round. */
  getSelfRewardStatus() {
    const state = this.roundState;
    const isOn = state === ActivityTimeState.notstart || state === ActivityTimeState.running;
    if (isOn || !this.isValid) return RewardStatus.UnDone;
    return this.record?.RewardStatus === CLAIMED ? RewardStatus.HasRecevie : RewardStatus.CanRecevie;
  }

  async reqGetReward(callback: (response: { Code?: number; Rewards?: ItemCounts }) => void) {
    const response = await sendRequestOnce("ProgressChampionGetRewards");
    if (response) callback(response);
  }

  // Podium

  getShowRoleId(): number {
    return this.record?.BlopId || FIRST_GLOOP_ID;
  }

  async setShowRole(BlopId: number) {
    const { Code } = await sendRequest("ProgressChampionSetBlopId", { BlopId });
    if (Code) Log.e(TAG, "the server rejected the gloop, code", Code);
    else GF.showTip("i18n_753");
    return !Code;
  }

  private isBeforeEnd() {
    if (!this.getActCfgByType()) return false;
    const { startTs = 0, duration = 0, interval = 0 } = this.getActTimeData() ?? {};
    return ServerTime.getServerTime() < startTs + duration + interval;
  }

  private get roundState() {
    return this.getActCfgByType() && this.getActTimeData()?.getTimeCmpInfo().state;
  }

  private get record() {
    return GameDataPlayer.getGamePlayer()?.ProgressChampionMgr;
  }

  private get versionText() {
    return `${this.record?.Version ?? 0}-${this.record?.EventId ?? 0}`;
  }

  private notifyUpdate() {
    Notifier.trigger(GameEventType.PROGRESS_CHAMPION_UPDATE);
  }
}

const getVersionKey = () => `ProgressChampionVersion${UserInfo.roleId}`;

const getRounds = () => Object.values(ConfigLoad.ProgressChampionConfigData.getAll());

function parseRows(info: SentSnapshot): ProgressRow[] {
  const entries = Object.values(toSnapshot(info)) as RunRankEntry[];
  const sorted = entries.sort(compareScores);
  const labels = getStageLabels(sorted.map(([score]) => Number(score)));
  return sorted.map((entry, idx) => ({
    ...toRankRow(idx, entry),
    label: labels[idx],
    updateTime: Number(entry[1]),
    mountId: Number(entry[12]) || 0,
  }));
}

export const ServerChallengeData = new ServerChallengeDataClass();

bus.setModule("ServerChallengeData", ServerChallengeData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    ServerChallengeData: ServerChallengeDataClass;
  }
}
