import type { ComponentName } from "#engine/component";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import type { WindowNotice } from "#scripts/client_core/modules/late_bound_events";
import { ServerTime } from "#scripts/client_core/time/server_time";
import {
  type ArenaEntry,
  type ArenaGroup,
  compareScores,
  decodeEntries,
} from "#scripts/commons/fights/arena_lists";
import { createFightDetails, type DetailsInput } from "#scripts/commons/fights/fight_details";
import { GameArenaRecord } from "#scripts/entity/contest_records";
import { register_handler } from "#scripts/entity/watchers";
import { FightEventType } from "#scripts/fight/fight_events";
import { FightManager } from "#scripts/fight/fight_manager";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataCycle } from "#scripts/game_data/gamedata_cycle";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import {
  DEFENDER_CORP,
  findRewardRow,
  getArenaMoment,
  getRefreshCost,
  isFightingHour,
} from "#scripts/game_data/rules/arena_rules";
import type { TableRow } from "#scripts/game_data/tables/table_rows";
import { ArenaType, CycleFuncType, ExchangeConfigID } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { sendRequestWithRetry } from "#scripts/protocol/send_request_with_retry";

const MAIN_WINDOW = "arena_pvp_main_window";
const RECORD_WINDOW = "arena_pvp_record_window";

type RewardRow = TableRow<"ArenaRewardData">;
type RankResponse = ResponseFields<typeof ClientProtocols.ArenaRankInfo>;
export type ChallengeResponse = ResponseFields<typeof ClientProtocols.ArenaChallenge>;

/** Target of a challenge. Only one of the fields is set; the other is 0. */
export interface ArenaTarget {
  TargetPlayerId: number;
  /** Time of the lost fight to avenge, in seconds. It is the fight's key in `BattleRecord`. */
  RevengeRecordId: number;
}

/** Data manager of the arena: opponents, fights, and the group of players in which the player is ranked. */
export default class GameDataPvpArena {
  static readonly instance = new GameDataPvpArena();

  /** Response to the last challenge, for the screens that show the result. */
  fightResult: ChallengeResponse | undefined = undefined;
  /** The window from which a fight was started, to return to it. */
  enterPvpFightView: ComponentName | "" = "";
  private group: ArenaGroup | undefined = undefined;
  private kings: ArenaEntry[] = [];
  /** Whether the player was attacked since they last opened the list of their fights. */
  private hasOnlineRecord = false;
  private hasOpenedRecords = false;

  init() {
    register_handler("GamePlayer", "ArenaInfo", () => Notifier.trigger(GameEventType.PLAYER_ARENA_PVP_INFO));
    register_handler("GameArenaInfo", "CurrChallengeList", () =>
      Notifier.trigger(GameEventType.ARENA_PVP_CHALLENGE_UPDATE),
    );
    register_handler("GameArenaInfo", "BattleRecord", (_arena, key, before, now) =>
      this.onRecord(Number(key), before, now),
    );
    messageManager.listen(ClientProtocols.ArenaRankInfo, this.onRankInfo, this);
    messageManager.listen(ClientProtocols.ArenaChallenge, this.onChallenge, this);
    Notifier.listen(FightEventType.FIGHT_PLAY_DATA_END, this.onFightShown, this);
    Notifier.listen(GameEventType.WINDOW_OPEN, this.onWindowOpen, this);
    for (const event of [GameEventType.CYCLE_ITEM_UPDATE, GameEventType.SYSTEM_UNLOCK])
      Notifier.listen(event, this.updateBadges, this);
  }

  // The group

  get CurrRanking() {
    return this.group?.CurrRanking ?? null;
  }

  get CurrScore() {
    return this.info.CurrScore;
  }

  get myCommonRank() {
    return this.updateOwnPower();
  }

  get SortedRankList(): ArenaEntry[] {
    this.updateOwnPower();
    return [...(this.group?.RankList.values() ?? [])].sort(compareScores);
  }

  /**
   * Updates the power in the player's own entry of the group. Returns the entry, or undefined if there is
   * none.
   */
  private updateOwnPower() {
    const ownEntry = this.group?.RankList.get(GameDataPlayer.getGamePlayer().PlayerUid);
    if (ownEntry) ownEntry.fp = GameDataPlayer.getFP();
    return ownEntry;
  }

  get MemberCount() {
    return this.group?.RankList.size ?? 0;
  }

  get KingRankList(): readonly ArenaEntry[] {
    return this.kings;
  }

  get currentStage() {
    return this.info.CurrLevel;
  }

  getCommonRankScoreByKey(id: number) {
    return this.group?.RankList.get(id);
  }

  getPlayerInfoById(id: number) {
    return this.getCommonRankScoreByKey(id) ?? null;
  }

  getChallengeList() {
    const { CurrChallengeList } = this.info;
    const offered = [...CurrChallengeList.keys()].filter((id) => CurrChallengeList.get(id));
    return offered.map(Number).filter((id) => this.getPlayerInfoById(id));
  }

  /**
   * Returns the times of the player's fights, latest first. Leaves out fights against players who have left
   * the group.
   */
  getRecordList() {
    return this.getRecordTimes().filter((time) =>
      this.getPlayerInfoById(this.getRecord(time)?.TargetId ?? 0),
    );
  }

  getRecord(time: number) {
    return this.info.BattleRecord.get(time);
  }

  getCurrStageInfo() {
    return this.getStageInfoByChange(0);
  }

  getStageInfoByChange(delta: number) {
    return ConfigLoad.ArenaGroupData.getOne(this.currentStage + delta);
  }

  getRewardInfoByStage(level: number): readonly RewardRow[] {
    return ConfigLoad.ArenaRewardData.getArray().filter(({ rankLevel }) => rankLevel === level);
  }

  getMyRewardInfo() {
    return findRewardRow(this.getRewardInfoByStage(this.currentStage), this.CurrRanking ?? 0);
  }

  // Hours and costs

  get settings() {
    return ConfigLoad.ArenaCommonData.getOne(ArenaType.PVP1) as TableRow<"ArenaCommonData">;
  }

  get endTime() {
    return this.settings.closeTime[0];
  }

  /** Item ID of the ticket and number of tickets per challenge, as strings. */
  get costItemInfo() {
    return this.settings.ticket.split(":");
  }

  get RefreshListCosts() {
    return this.settings.refreshListCount;
  }

  get RefreshListItemInfo() {
    const { refreshListItemId: itemId } = this.settings;
    return { itemId, count: GameDataPlayer.getItemCount(itemId) };
  }

  get TodayChallengeTimes() {
    return getDailyCount(CycleFuncType.ArenaChallengeCnt);
  }

  get TodayRefreshListTimes() {
    return getDailyCount(CycleFuncType.ArenaRereshCnt);
  }

  get FreeFightTimes() {
    return this.settings.freeFightTimes;
  }

  /** Number of items that the next refresh costs; undefined after the last one of the day. */
  getRefreshCost() {
    return getRefreshCost(this.settings, this.TodayRefreshListTimes);
  }

  getOwnCostItemCount() {
    return GameDataPlayer.getItemCount(Number(this.costItemInfo[0]));
  }

  getMoment() {
    return getArenaMoment(ServerTime.getServerTimeMS(), ServerTime.TimeZoneID);
  }

  isCanChallengeTime() {
    return isFightingHour(this.settings, this.getMoment().hour);
  }

  isOpenServer() {
    const servers = this.settings.AllowServer ?? [];
    return servers.length === 0 || servers.includes(GameDataPlayer.getGamePlayer().ServerId);
  }

  isHaveFreeFIghtTimes() {
    return this.TodayChallengeTimes < this.FreeFightTimes;
  }

  // Requests

  c2sGetArenaInfo() {
    return sendRequest("ArenaRankInfo", { kingRank: 0 });
  }

  c2sGetArenaKingRankInfo() {
    return sendRequestWithRetry("ArenaRankInfo", { kingRank: 1 });
  }

  /** Requests new opponents. They arrive with the player's record. */
  c2sRefreshArenaList() {
    return sendRequestOnce("ArenaRefreshList");
  }

  /**
   * Starts a fight, or offers tickets to a player who can't pay for it. `callback` is called once the server
   * has accepted the challenge.
   */
  async c2sChallengeTarget(target: ArenaTarget, callback?: () => void) {
    if (!this.isHaveFreeFIghtTimes() && this.getOwnCostItemCount() <= 0) {
      GF.showTip("i18n_729");
      openWindow("com_exchange_window", ExchangeConfigID.ArenaPVP);
      return;
    }
    // Ignore further taps until this fight is decided and its screen has loaded.
    if (FightManager.isLoading) return;
    const response = await runExclusively("ArenaChallenge", () => sendRequest("ArenaChallenge", target));
    if (response && hasFight(response)) callback?.();
  }

  openPvpFightDetailsWindow(input: DetailsInput) {
    openWindow("arena_pvp_fight_details_window", createFightDetails(input));
  }

  // Badges

  isHaveNewRecord() {
    return this.isOffLineHave() || this.hasOnlineRecord;
  }

  /** Whether the player had a fight before this login that they haven't seen in the list of their fights. */
  isOffLineHave() {
    if (this.hasOpenedRecords) return false;
    const opened = this.getLastOpenRecordWindowTime();
    const { LastLoginTime } = GameDataPlayer.getGamePlayer().timeManger;
    return this.getRecordTimes().some((time) => opened < time && time < LastLoginTime);
  }

  getLastOpenRecordWindowTime(): number {
    try {
      return Number(JSON.parse(String(core.Storage.getItem(getStorageKey(), "")))?.openTime) || 0;
    } catch {
      return 0;
    }
  }

  private get info() {
    return GameDataPlayer.getGamePlayer().ArenaInfo;
  }

  private getRecordTimes() {
    return [...this.info.BattleRecord.keys()].map(Number).sort((a, b) => b - a);
  }

  private updateBadges() {
    Notifier.trigger(GameEventType.ARENA_PVP_REDPOINT_UPDATE);
  }

  /**
   * Shows the badge if the player was attacked. Every login sends all fights again, so fights that the player
   * has already seen in the list are ignored.
   */
  private onRecord(time: number, before: unknown, now: unknown) {
    // A new season starts without fights, so turn the badge off.
    if (this.getRecordTimes().length === 0) {
      this.hasOnlineRecord = false;
      this.updateBadges();
    }
    if (before || !(now instanceof GameArenaRecord) || now.Corp !== DEFENDER_CORP) return;
    if (time <= this.getLastOpenRecordWindowTime()) return;
    this.hasOnlineRecord = true;
    this.updateBadges();
    // Reload the group, because both scores have changed and the attacker may be missing from it.
    if (this.group) void sendRequestOnce("ArenaRankInfo", { kingRank: 0 });
  }

  private onRankInfo({ kingRank, CurrRanking, RankList }: RankResponse) {
    const entries = decodeEntries(RankList);
    if (kingRank) this.kings = [...entries.values()].sort(compareScores);
    else this.group = { CurrRanking: Number(CurrRanking) || 0, RankList: entries };
    Notifier.trigger(GameEventType.ARENA_PVP_INFO, kingRank);
  }

  private onChallenge(response: ChallengeResponse) {
    // Show a message if there is no fight, because the server may refuse without an error code.
    if (!hasFight(response)) return GF.showTip("i18n_11210");
    this.fightResult = response;
    Notifier.trigger(GameEventType.ENTER_FIGHT_WITH_DATA, response);
  }

  private onFightShown(fightType: number | undefined) {
    if (fightType === AppConst.ArenaPVPType) openWindow(MAIN_WINDOW, { showChildView: true });
  }

  private onWindowOpen({ window }: WindowNotice) {
    if (window.className !== RECORD_WINDOW) return;
    this.hasOnlineRecord = false;
    this.hasOpenedRecords = true;
    core.Storage.setItem(getStorageKey(), JSON.stringify({ openTime: ServerTime.getServerTime() }));
    this.updateBadges();
  }
}

const getStorageKey = () => `pvp_arena_${GameDataPlayer.getGamePlayer().PlayerUid || 0}`;

const getDailyCount = (counter: CycleFuncType) =>
  Number(GameDataCycle.getDailyCycleByType(counter)?.CurrValue ?? 0);

const hasFight = ({ FightInfo }: ChallengeResponse) => Array.isArray(FightInfo) && FightInfo.length > 0;

bus.setModule("gamedata_pvp_arena", GameDataPvpArena.instance);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_pvp_arena: GameDataPvpArena;
  }
}
