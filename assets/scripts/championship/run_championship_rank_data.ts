import { scheduler } from "#engine/scheduler";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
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
import { ActivityTimeState, ActivityType, RewardStatus } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import type { ClientProtocols, MessageName } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { sendRequestWithRetry } from "#scripts/protocol/send_request_with_retry";
import { getSeenSeason, markSeasonSeen } from "./season_mark";

const TAG = "[run_championship_rank_data]";
/** Value of `RankResult.code` until the ranking has loaded. */
const NO_RESPONSE = -1;

enum RunReward {
  Rank = 1,
  Extra = 2,
}

/** A ranking, or the error code with which the request was refused. */
export interface RankResult {
  code: number;
  list?: RunRankRow[];
  selfIdx?: number;
  count?: number;
}

type ResponseCallback<Name extends MessageName> = (
  response: ResponseFields<(typeof ClientProtocols)[Name]>,
) => void;
type RankCallback = (rows: RunRankRow[], selfIdx: number, count: number) => void;

/** The Rampage Championship: its seasons, the player's division, and the gloops that run for the player. */
export class RunChampionshipRankData extends ActivityData {
  override activityType = ActivityType.CHAMPIONSHIP;
  override lock = SystemTargetType.CHAMPIONSHIP_ICON;
  override gOpenId = 0;

  /** The runners of the next race, in order. */
  upRunRoles: number[] = [];
  showRoleId = 0;
  isAutoFight = false;
  /** The last ranking response, by season. */
  private readonly _mChampionJoin = new Map<number, RankResult>();
  private pendingRequest: Promise<RankResult> | undefined = undefined;

  override init() {
    super.init();
    register_handler("GameChampionManager", "RewardStatus", () => this.onRewareStatus());
    register_handler("GameChampionManager", "BlopId", () => this.onShowRoleChange());
    register_handler("GameChampionManager", "Version", () => this.onVersionChange());
  }

  onRewareStatus() {
    Notifier.trigger(GameEventType.RUNCHAMPION_REWARD_UPDATE);
    this.checkBadge();
  }

  onShowRoleChange() {
    Notifier.trigger(GameEventType.RUNCHAMPION_SHOWROLE_UPDATE);
  }

  /** Clears the selected runners, because the new season's division may have more slots. */
  onVersionChange() {
    this.upRunRoles = [];
    this.checkBadge();
  }

  override onActOpenStateChange() {
    this.checkBadge();
  }

  // Season

  /** Whether the current season is new to the player. `write` marks it as seen. */
  checkIsNewSeason(write = false) {
    const moment = this.getActTimeData()?.getTimeCmpInfo();
    if (moment?.state !== ActivityTimeState.running) return false;
    if (getSeenSeason() === moment.loopNum) return false;
    if (write) {
      markSeasonSeen(moment.loopNum);
      this.checkBadge();
    }
    return true;
  }

  override isRed() {
    if (!this.isOpen()) return false;
    const isClaimable = (type: RunReward) => this.getRewardStatus(type) === RewardStatus.CanRecevie;
    return (
      this.checkIsNewSeason() ||
      isClaimable(RunReward.Rank) ||
      isClaimable(RunReward.Extra) ||
      this.getEveryDayRed()
    );
  }

  getEveryDayRed() {
    return GF.isTodayCheck(getDayKey(), SystemInfo.localHourRed.runChampionship);
  }

  setEveryDayRed() {
    GF.setTodayCheck(getDayKey());
    scheduler.once({}, () => this.checkBadge(), 0.1);
  }

  // Division and rewards

  /** Returns the player's score, which is their distance in meters. */
  getDiamondNum() {
    return this.record?.Score || 0;
  }

  getDivisionCfgData(division: number) {
    return ConfigLoad.ChampionSegmentConfigData.getOne(division);
  }

  getMyDivisionCfgData() {
    return this.getDivisionCfgData(this.division);
  }

  /** Returns the reward for a 1-based rank; null after the table's last rank, because the server mails that reward. */
  getChampionShipRankReward(rank: number) {
    return ConfigLoad.ChampionRewardsConfigData.getCfgByDuanAndRanking(this.division, rank) ?? null;
  }

  /** Status of the player's reward, which can be claimed in the break after a season. */
  getRewardStatus(type: RunReward = RunReward.Rank): RewardStatus {
    const state = this.getActTimeData()?.getTimeCmpInfo().state;
    if (state === ActivityTimeState.notstart || state === ActivityTimeState.running)
      return RewardStatus.UnDone;
    const { code, count, selfIdx = 0 } = this.getChampionEndRank();
    if (code !== 0 || (type === RunReward.Extra && !count)) return RewardStatus.UnDone;
    const hasPrize = selfIdx === 0 || this.getChampionShipRankReward(selfIdx + 1);
    if (type === RunReward.Rank && !hasPrize) return RewardStatus.UnDone;
    const isClaimed = this.record?.RewardStatus.get(type) === CLAIMED;
    return isClaimed ? RewardStatus.HasRecevie : RewardStatus.CanRecevie;
  }

  // Runners

  /** The runners that are saved on the server. */
  getPosRoles(): number[] {
    const lineup = this.record?.BattleBlop;
    return lineup
      ? lineup
          .values()
          .map(Number)
          .filter((id) => id > 0)
      : [];
  }

  isPosUnLock(index: number) {
    return index < this.slotCount;
  }

  /**
   * Number of slots to show. It includes the slots that the player would get in a higher division, as a
   * preview.
   */
  getPosShowNum() {
    return getDivisions().find(({ BlopCount }) => BlopCount > this.slotCount)?.BlopCount ?? this.slotCount;
  }

  showPosUnLockTip(index: number) {
    const row = getDivisions().find(({ BlopCount }) => BlopCount >= index + 1);
    if (row) GF.showTip(`i18n_1017(${row.Dan})`);
  }

  updateUpRunRoles(id: number) {
    if (!id) Log.e(TAG, "invalid gloop ID:", id);
    const index = this.upRunRoles.indexOf(id);
    if (index >= 0) this.upRunRoles.splice(index, 1);
    else if (!this.isPosUnLock(this.upRunRoles.length)) return this.showPosUnLockTip(this.upRunRoles.length);
    else this.upRunRoles.push(id);
    Notifier.trigger(GameEventType.RUNCHAMPION_POS_UPDATE, 1);
  }

  getShowRoleId(): number {
    return this.record?.BlopId || FIRST_GLOOP_ID;
  }

  isCanAutoFight() {
    return this.isAutoFight;
  }

  // Ranking

  getCellData(index: number, entry: RunRankEntry) {
    return toRankRow(index, entry);
  }

  /**
   * Returns the season's ranking if it has loaded. Otherwise requests it, and returns `NO_RESPONSE` as its
   * code.
   */
  getChampionEndRank(callback?: (rank: RankResult) => void): RankResult {
    const existing = this._mChampionJoin.get(this.version);
    if (existing) {
      callback?.(existing);
      return existing;
    }
    this.pendingRequest ??= this.requestRanks().finally(() => {
      this.pendingRequest = undefined;
      this.checkBadge();
    });
    if (callback) void this.pendingRequest.then(callback);
    return { code: NO_RESPONSE };
  }

  requestRankList(callback: RankCallback) {
    return this.requestRanks().then(({ list = [], selfIdx = 0, count = 0 }) =>
      callback(list, selfIdx, count),
    );
  }

  /**
   * Opens the championship and closes the list of events. If the ranking is empty, it shows a message
   * instead.
   */
  tryOpenRunChampionWindow() {
    const opened = this.requestRankList((ranklist, idx, count) => {
      if (ranklist.length === 0) return GF.msgBox({ title: "i18n_3", content: "i18n_1187" });
      openWindow("run_championship_rank_window", { ranklist, idx, count });
      Notifier.trigger(FrameEvent.VIEW_EVENT, { action: "hide", name: "banner_list_window" });
    });
    this.setEveryDayRed();
    return opened;
  }

  openNewRecordWindow(score: number, isNew: boolean, callback?: () => void) {
    const closeCallback = () => {
      void this.tryOpenRunChampionWindow();
      callback?.();
    };
    openWindow("run_championship_newrecord_window", { score, isNew, closeCallback });
  }

  // Other requests

  requestSetUpRank(ids: readonly number[], callback?: ResponseCallback<"Set_Battle_Blop_Id">) {
    return sendRequest("Set_Battle_Blop_Id", { BlopIds: ids.join(",") }).then(callback);
  }

  requestSetShowRole(BlopId: number, callback?: ResponseCallback<"Set_Display_Blop_Id">) {
    return sendRequest("Set_Display_Blop_Id", { BlopId }).then(callback);
  }

  /** Claims the player's reward. Further taps are ignored until the response. */
  async requestChampionReward(callback?: ResponseCallback<"Get_Champion_Rewards">, type = RunReward.Rank) {
    const response = await sendRequestOnce("Get_Champion_Rewards", { RewardType: type });
    if (response) callback?.(response);
  }

  /**
   * Requests an update of the score. The server ignores `Count`, because the score depends on the races
   * alone.
   */
  requestSetScore(callback?: ResponseCallback<"Update_Champion_rank">) {
    return sendRequest("Update_Champion_rank", { Count: 10 }).then(callback);
  }

  async requestSetChampionFightState(callback?: ResponseCallback<"EnterChampionMatch">) {
    const response = await sendRequestOnce("EnterChampionMatch", { GloopIds: [...this.upRunRoles] });
    if (response) callback?.(response);
  }

  private async requestRanks(): Promise<RankResult> {
    const { Code = 0, RankInfo, Count } = await sendRequestWithRetry("Get_Champion_rank");
    const rank = Code === 0 ? this.parseRanks(RankInfo, Number(Count) || 0) : { code: Code };
    this._mChampionJoin.set(this.version, rank);
    return rank;
  }

  private parseRanks(info: unknown, count: number): RankResult {
    const entries = Object.values(toSnapshot((info ?? {}) as Snapshot | Uint8Array)) as RunRankEntry[];
    const list = entries.sort(compareScores).map((entry, idx) => this.getCellData(idx, entry));
    const selfIdx = Math.max(
      0,
      list.findIndex(({ isSelf }) => isSelf),
    );
    return { code: 0, list, selfIdx, count };
  }

  private checkBadge() {
    Notifier.trigger(GameEventType.RUNCHAMPION_REDDOT_UPDATE);
  }

  private get record() {
    return GameDataPlayer.getGamePlayer()?.ChampionMgr;
  }

  private get version() {
    return this.record?.Version || 0;
  }

  private get division() {
    return this.record?.SegmentId || 1;
  }

  private get slotCount() {
    return this.getMyDivisionCfgData()?.BlopCount ?? 0;
  }
}

const getDayKey = () => `run_championship_day_check_1${UserInfo.playerId}`;

const getDivisions = () => Object.values(ConfigLoad.ChampionSegmentConfigData.getAll());

const run_championship_rank_data = new RunChampionshipRankData();
export default run_championship_rank_data;

bus.setModule("run_championship_rank_data", run_championship_rank_data);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    run_championship_rank_data: RunChampionshipRankData;
  }
}
