import { scheduler } from "#engine/scheduler";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import {
  compareScores,
  type RunRankEntry,
  type RunRankRow,
  toRankRow,
} from "#scripts/commons/ranks/run_ranks";
import { type Snapshot, toSnapshot } from "#scripts/entity/tracked_object";
import { register_handler } from "#scripts/entity/watchers";
import { ActivityData } from "#scripts/game_data/activities/activity_data";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { CLAIMED } from "#scripts/game_data/rules/claims";
import { FIRST_GLOOP_ID } from "#scripts/game_data/rules/first_gloop";
import { findNextLeague } from "#scripts/game_data/rules/mine_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { ActivityTimeState, ActivityType, RewardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import type { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { sendRequestWithRetry } from "#scripts/protocol/send_request_with_retry";
import "./mining_events";

const TAG = "[mining_rank_data]";

export enum RankChangeType {
  DOWN = 0,
  NULL = 1,
  UP = 2,
}

export const DivisionBgPath = "images/hall/activity/mining_rank/division_";
/** Subtracted from a division's ID to get the number of its image. */
export const DivisionVec = 1000;

const PODIUM_SIZE = 3;
const NEVER_SEEN = "-1";
/** Seconds after a login until the ranking is requested. */
const LOGIN_DELAY_SECONDS = 2;
/** Seconds until the badge is updated after the player has opened the event. */
const BADGE_DELAY_SECONDS = 0.1;

enum MiningReward {
  Rank = 1,
  /** Extra reward. The ranking says whether the season has one. */
  Extra = 2,
}

type RankResponse = ResponseFields<typeof ClientProtocols.Get_Mine_Champion_rank>;
type RewardResponse = ResponseFields<typeof ClientProtocols.Get_Mine_Champion_Rewards>;

const notifyBadge = () => Notifier.trigger(GameEventType.MINECHAMPIONSHIPS_UPDATA);
const notifyBadgeSoon = () => scheduler.once({}, notifyBadge, BADGE_DELAY_SECONDS);

/** The mining championship: the ranking of the player's division, and its rewards. */
export class MiningRankData extends ActivityData {
  override activityType = ActivityType.MININGRANKACT;
  override lock = SystemTargetType.MiningRankAct;

  rankInfo: RunRankRow[] = [];
  selfIdx = -1;
  /** Whether the last request for the ranking succeeded. */
  isValid = false;
  rankData: RankResponse | undefined = undefined;
  hasRequest = false;

  override init() {
    super.init();
    register_handler("GameMineChampionManager", "BlopId", () =>
      Notifier.trigger(GameEventType.MiningRoleShow),
    );
    register_handler("GameMineChampionManager", "RewardStatus", () => {
      Notifier.trigger(GameEventType.MiningRewardStatus);
      notifyBadge();
    });
    register_handler("GameMineChampionManager", "SegmentId", () =>
      Notifier.trigger(GameEventType.MiningSegmentIdChange),
    );
    register_handler("GameMineChampionManager", "Version", () =>
      Notifier.trigger(GameEventType.MiningRankVersionChange),
    );
  }

  override initData() {
    super.initData();
    // Check the lock first, because the server refuses the request while the event is locked.
    scheduler.once({}, () => void (this.isUnLock() && this.requestRankInfo()), LOGIN_DELAY_SECONDS);
  }

  /** Whether the player has unlocked the event. Also true between two seasons. */
  override canShowEntrance() {
    return this.isUnLock();
  }

  override onActOpenStateChange() {
    void this.requestRankInfo(notifyBadge);
  }

  // Ranking

  async requestRankInfo(callback?: (result: { sucess: boolean; error: boolean }) => void) {
    const response = await sendRequestWithRetry("Get_Mine_Champion_rank");
    const sucess = !response.Code;
    if (sucess) this.storeRanks(response);
    this.hasRequest = true;
    this.isValid = sucess;
    callback?.({ sucess, error: false });
  }

  private storeRanks(response: RankResponse) {
    const entries = Object.values(
      toSnapshot((response.RankInfo ?? {}) as Snapshot | Uint8Array),
    ) as RunRankEntry[];
    this.rankData = response;
    this.rankInfo = entries.sort(compareScores).map((entry, idx) => toRankRow(idx, entry));
    this.selfIdx = this.rankInfo.findIndex(({ isSelf }) => isSelf);
  }

  /**
   * Loads the ranking and opens the event's window. If the ranking can't be loaded, shows the reason instead.
   * Called from the list of events.
   */
  showWindow() {
    const opened = this.requestRankInfo(({ sucess }) => {
      if (sucess) {
        openWindow("mining_rank_view");
        Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "hide", name: "banner_list_window" });
      } else if (this.isUnLock()) {
        GF.msgBox({ title: "i18n_3", content: "i18n_1186" });
        notifyBadge();
      } else GF.showTip(SystemLock.getDesc(this.lock));
    });
    this.setEveryDayRed();
    return opened;
  }

  getTopPlayer() {
    return this.rankInfo.slice(0, PODIUM_SIZE);
  }

  getNormalPlayerList() {
    return this.rankInfo.slice(PODIUM_SIZE);
  }

  getRankListCell(index: number): RunRankRow | undefined {
    return this.rankInfo[index];
  }

  // Division

  getDivisionCfgData(id: number) {
    return ConfigLoad.MineFightDanConfigData.getOne(id);
  }

  getMyDivisionCfgData() {
    return this.getDivisionCfgData(this.division);
  }

  /**
   * Returns the division that a rank leads to, and the change from the player's own division. `idx` is the
   * rank minus 1.
   */
  getLevelChangeData(idx: number) {
    const after = findNextLeague(
      Object.values(ConfigLoad.MineFightDanConfigData.getAll()),
      this.division,
      idx + 1,
    );
    return after && { ID: after.row.ID, change: (after.change + 1) as RankChangeType };
  }

  // The gloop on the podium

  getShowRoleId(): number {
    return this.record?.BlopId || FIRST_GLOOP_ID;
  }

  async setShowRole(BlopId: number) {
    const { Code } = await sendRequest("Set_Mine_Display_Blop_Id", { BlopId });
    if (Code) Log.e(TAG, "the server rejected the gloop, code", Code);
    else GF.showTip("i18n_753");
    return !Code;
  }

  // Rewards

  getChampionShipRankReward(rank: number) {
    return ConfigLoad.MineFightRewardsConfigData.getCfgByDuanAndRanking(this.division, rank);
  }

  /** State of a reward. Rewards can be claimed in the break after a season. */
  getRewardStatus(type: MiningReward = MiningReward.Rank): RewardStatus {
    const state = this.seasonState;
    if (state === ActivityTimeState.notstart || state === ActivityTimeState.running || !this.isValid)
      return RewardStatus.UnDone;
    if (type === MiningReward.Extra && !this.rankData?.Count) return RewardStatus.UnDone;
    const isClaimed = this.record?.RewardStatus.get(type) === CLAIMED;
    return isClaimed ? RewardStatus.HasRecevie : RewardStatus.CanRecevie;
  }

  async getReward(callback: (response: RewardResponse) => void, type: MiningReward = MiningReward.Rank) {
    const response = await sendRequestOnce("Get_Mine_Champion_Rewards", { RewardType: type });
    if (response) callback(response);
  }

  // The player's mined rewards

  getMiningNumById(id: number | string) {
    return Number(this.record?.RewardStatistics.get(id) ?? 0);
  }

  getMiningNumByDan(key: string) {
    const row = Object.values(ConfigLoad.MineFightScoreConfigData.getAll()).find(({ Dan }) => Dan === key);
    return row && { num: this.getMiningNumById(row.ID), score: row.MineScore };
  }

  // Seasons

  checkValidLife() {
    return this.seasonState === ActivityTimeState.running;
  }

  /**
   * Returns a number that is different for each season; -1 before the first one. The break after a season
   * counts as part of that season.
   */
  getVersion() {
    const row = this.getActCfgByType();
    const { startTs = 0, duration = 0, interval = 0 } = this.getActTimeData() ?? {};
    const secondsPassed = ServerTime.getServerTime() - startTs;
    if (!row || secondsPassed < 0) return -1;
    return Math.ceil(secondsPassed / (duration + interval)) + Number.parseInt(row.Version, 10);
  }

  /** Whether the player sees the season for the first time. With `onlyPeeks`, it isn't marked as seen. */
  checkFirst(onlyPeeks = false) {
    if (!this.isUnseen) return false;
    if (!onlyPeeks) core.Storage.setItem(getVersionKey(), String(this.getVersion()));
    notifyBadgeSoon();
    return true;
  }

  isNewVersion() {
    return this.hasRequest && this.isValid && this.isUnseen;
  }

  // Badges

  getRedCount() {
    return Number(this.isOpen() && (this.isClaimable || this.isUnseen));
  }

  override isRed() {
    if (!this.isOpen()) return false;
    if (this.isNewVersion() || this.isClaimable) return true;
    // During the break, an unseen season only counts if its ranking has loaded (checked above), because
    // otherwise it can't be viewed any more.
    if (!this.checkValidLife()) return this.getEveryDayRed();
    return !this.hasRequest && (this.isUnseen || this.getEveryDayRed());
  }

  getEveryDayRed() {
    return GF.isTodayCheck(getDayKey(), SystemInfo.localHourRed.miningRank);
  }

  setEveryDayRed() {
    GF.setTodayCheck(getDayKey());
    notifyBadgeSoon();
  }

  private get isClaimable() {
    return this.getRewardStatus() === RewardStatus.CanRecevie;
  }

  /** Whether the player hasn't seen the season yet. No side effects, because badges often check it. */
  private get isUnseen() {
    const seen = String(core.Storage.getItem(getVersionKey(), NEVER_SEEN));
    return seen === NEVER_SEEN || seen !== String(this.getVersion());
  }

  private get seasonState() {
    return this.getActTimeData()?.getTimeCmpInfo().state;
  }

  private get record() {
    return GameDataPlayer.getGamePlayer()?.MineChampionMgr;
  }

  private get division() {
    return this.record?.SegmentId || 1;
  }
}

const getVersionKey = () => `MiningRankVersion${UserInfo.roleId}`;
const getDayKey = () => `mining_rank_day_check_${UserInfo.playerId}`;

const mining_rank_data = new MiningRankData();
export default mining_rank_data;

bus.setModule("mining_rank_data", mining_rank_data);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    mining_rank_data: MiningRankData;
  }
}
