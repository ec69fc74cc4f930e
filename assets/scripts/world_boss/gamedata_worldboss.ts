import type { FightInfo } from "#scripts/battle/definitions/fight_info";
import { type EventName, regEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus, getFeature } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { Log } from "#scripts/client_core/reports/log";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TIME_ONE_HOUR_SEC } from "#scripts/client_core/time/time_const";
import { GameDataRole } from "#scripts/commons/heroes/gamedata_role";
import { GameDataDecorate } from "#scripts/commons/ranks/gamedata_decorate";
import { type SentSnapshot, toSnapshot } from "#scripts/entity/tracked_object";
import { register_handler } from "#scripts/entity/watchers";
import { FightEventType } from "#scripts/fight/fight_events";
import { FightManager } from "#scripts/fight/fight_manager";
import { GetTimeCmpInfoWithActTime } from "#scripts/game_data/activities/act_time_rules";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { getPlayerRecord } from "#scripts/game_data/own_record";
import {
  BossSetting,
  FIRST_BOSS_FIELD_ID,
  findRankBand,
  getBossHours,
  getBossIndex,
  getBossPeriod,
} from "#scripts/game_data/rules/world_boss_rules";
import { SystemLock } from "#scripts/game_data/systemLock";
import { ActivityTimeState, ActTimeType } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { sendRequest } from "#scripts/protocol/send_request";
import { type BossEntry, type BossGuild, type BossPlayer, BossRanking, parseEntry } from "./boss_entries";

const TAG = "[gamedata_worldboss]";
const UNLOCK_KEY = "DungeonWorldBoss";
const FIRST_BOSS_ID = "21029001";
const DEFAULT_FRAME_ID = 11141000;
/** Seconds until the loaded ranking of the players counts as outdated. */
const RANKING_CACHE_SECONDS = 600;

interface Ranking<Entry> {
  list: Entry[];
  /**
   * Time at which the ranking was loaded, in seconds; 0 if it has to be requested again, for example because
   * it was empty.
   */
  timeStamp: number;
  /** 1-based rank of the player, or of their guild in the guild ranking. 0 or less without one. */
  selfIdx: number;
}

/** A fight in the form that the replay needs. */
export interface BossFight {
  FightResult: number;
  FightInfo: readonly FightInfo[];
  FightDamage: number;
  Rank: number;
  RankList: BossPlayer[];
}

@regEvent("WorldBossEvents")
class WorldBossEvents {
  /** Another world boss has appeared. */
  WORLDBOSS_CHANGE: EventName;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends WorldBossEvents {}
}

const getSettings = () => ConfigLoad.GlobalConfigData;

/** The world boss, which all players of a server fight: its schedule, the rankings, and the rewards. */
export class GameDataWorldBossClass {
  fightMsg: BossFight | undefined = undefined;
  /** The player's best damage and rank before the last fight. */
  lastInfo: { FightDamage: number; rankIdx: number } | undefined = undefined;
  /** Best damage when the fight was requested, because the new best may arrive before the fight itself. */
  private bestBefore: number | undefined = undefined;
  private players: Ranking<BossPlayer> | undefined = undefined;
  private guilds: Ranking<BossGuild> | undefined = undefined;
  private eventTime: ReturnType<typeof createPeriod> | undefined = undefined;
  private isUnlocked: boolean | undefined = undefined;

  init() {
    // Drop the rankings, because no player has damaged the new boss yet.
    register_handler("GameWorldBossManager", "bossId", () => {
      this.players = undefined;
      this.guilds = undefined;
      Notifier.trigger(GameEventType.WORLDBOSS_CHANGE);
    });
    // Drop the guild ranking, which may be older than the player's new guild.
    register_handler("PlayerGuildManager", "GuildId", () => {
      this.guilds = undefined;
    });
    messageManager.listen(ClientProtocols.WorldBossFightResult, this.onFightResult, this);
    Notifier.listen(FightEventType.FIGHT_PLAY_DATA_END, this.onPlayFightDataEnd, this);
    Notifier.listen(GameEventType.TIME_HOURLY, this.onTimeHourLy, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.onSystemUnLock, this);
  }

  // The boss and its schedule

  getCurBossFieldId(): number {
    return getPlayerRecord().WorldBossMgr?.bossId || FIRST_BOSS_FIELD_ID;
  }

  getCurBossFieldCfg() {
    return ConfigLoad.FieldStateData.getDataById(this.getCurBossFieldId());
  }

  getCurBossId() {
    return String(this.getCurBossFieldCfg()?._unit_ids?.[0] || FIRST_BOSS_ID);
  }

  getCurBossName() {
    return this.getCurBossFieldCfg()?.Title ?? "";
  }

  getActiveTime() {
    if (!this.eventTime) {
      const { first, last } = getBossPeriod(getSettings(), (date) => ServerTime.getTimeStampByDate(date));
      this.eventTime = createPeriod(first, last);
    }
    return this.eventTime;
  }

  isOpen() {
    if (getPlayerRecord().ServerId > getSettings().getInt(BossSetting.LastServer)) return false;
    return isRunning(this.getActiveTime());
  }

  getDailyTimeCfg() {
    return getBossHours(getSettings());
  }

  getDailyRunTime() {
    const [first, last] = this.getDailyTimeCfg();
    const { sec } = ServerTime.getCurDayStartTime();
    return createPeriod(sec + first * TIME_ONE_HOUR_SEC, sec + last * TIME_ONE_HOUR_SEC);
  }

  isDailyTimeOpen() {
    const { startTs, endTs } = this.getDailyRunTime();
    const now = ServerTime.getServerTime();
    return startTs <= now && now <= endTs;
  }

  getDailyTimeStr() {
    const [first, last] = this.getDailyTimeCfg();
    const key = this.isDailyTimeOpen() ? "i18n_10396" : "i18n_10395";
    return `${key}:${first}:00-${last}:00`;
  }

  getDailyReward() {
    return getSettings().getString(BossSetting.DailyReward).split(",");
  }

  /** Whether the player has already fought today. */
  isReadyGetDailyReward() {
    const time = getPlayerRecord().WorldBossMgr?.LastRecordTime;
    return Boolean(time) && ServerTime.isSameDayStampS(time);
  }

  // Rankings

  rankDatas2c<Type extends BossRanking>(type: Type, list: ArrayLike<unknown>) {
    return parseEntry(type, list);
  }

  async c2sWorldBossRankList<Type extends BossRanking>(
    fields: { Type: Type },
    callback: (ranking: { list: BossEntry<Type>[]; rankIndex: number; timeStamp: number }) => void,
  ) {
    const { Code, RankInfo, RankIndex } = await sendRequest("GetWorldBossRank", fields);
    if (Code !== 0) return callback({ list: [], rankIndex: -1, timeStamp: 0 });
    const list = parseEntries(fields.Type, RankInfo);
    callback({ list, rankIndex: Number(RankIndex) || 0, timeStamp: getTimestamp(list) });
  }

  async getPlayerRankList(force = false) {
    const { players } = this;
    if (!force && players && ServerTime.getServerTime() - players.timeStamp < RANKING_CACHE_SECONDS)
      return players.list;
    await this.c2sWorldBossRankList({ Type: BossRanking.Players }, ({ rankIndex, ...ranking }) => {
      this.players = { ...ranking, selfIdx: rankIndex };
    });
    return this.players?.list ?? [];
  }

  async getGuildRankList() {
    const { guilds } = this;
    if (guilds && guilds.list.length > 0 && ServerTime.isSameDayStampS(guilds.timeStamp)) return guilds.list;
    await this.c2sWorldBossRankList({ Type: BossRanking.Guilds }, ({ rankIndex, ...ranking }) => {
      this.guilds = { ...ranking, selfIdx: rankIndex };
    });
    return this.guilds?.list ?? [];
  }

  /** The player's entry in the ranking, or one made from the player's own data. */
  getMyPlayerData(): BossPlayer {
    const { list = [], selfIdx = 0 } = this.players ?? {};
    return list[selfIdx - 1] ?? createOwnEntry();
  }

  getSelfPlayerRankData() {
    const idx = getOwnRank(this.players);
    return { idx, data: this.getMyPlayerData() };
  }

  getSelfGuildRankData(): { idx: number; data: BossGuild } | null {
    const ownId = getPlayerRecord().GuildManager.GuildId;
    // The list lacks a guild that the player has joined since it was loaded. `gameGuildInfo` may be missing,
    // too.
    const { list = [] } = this.guilds ?? {};
    const rank = 1 + list.findIndex((entry) => entry.GuildId === ownId);
    if (rank) return { idx: rank, data: list[rank - 1] };
    const guild = getFeature("GuildManager").gameGuildInfo;
    if (!guild) return null;
    const { GuildId, GuildLevel, GuildName, GuildIcon, WeekTotalDamage: BossTotalDamage } = guild;
    const ownGuild = { GuildId, GuildLevel, GuildName, GuildIcon, BossTotalDamage };
    const president = { PresidentBlopId: 0, WingGroupId: 0, PresidentUsingTitle: 0, UsingFashion: 0 };
    return { idx: getOwnRank(this.guilds), data: { ...ownGuild, ...president, GuildFp: 0 } };
  }

  // Rewards

  fieldId2BossIdx(fieldId: number) {
    return getBossIndex(Object.values(ConfigLoad.WorldBossOrganizeConfigData.getAll()), fieldId);
  }

  getRewards(kind: "guild" | "player", fieldId: number) {
    const boss = this.fieldId2BossIdx(fieldId);
    const rewards = ConfigLoad.WorldBossRewardsConfigData;
    return kind === "guild" ? rewards.getGuildRewards(boss) : rewards.getPlayerRewards(boss);
  }

  getRewardByIdx(kind: "guild" | "player", fieldId: number, index: number) {
    return findRankBand(this.getRewards(kind, fieldId), index) ?? null;
  }

  // The fight

  c2sChallengeTarget() {
    if (FightManager.isLoading) return;
    this.bestBefore = getPlayerRecord().WorldBossMgr?.DmgRecord || 0;
    Notifier.trigger(GameEventType.CLIENT_DO_COMMAND, ["world_boss_fight"]);
  }

  onFightResult(response: ResponseFields<typeof ClientProtocols.WorldBossFightResult>) {
    this.fightMsg = undefined;
    try {
      this.fightMsg = this.parseFight(response);
    } catch (error) {
      Log.e(TAG, "the fight cannot be read:", error);
    }
    if (this.fightMsg) Notifier.trigger(GameEventType.ENTER_FIGHT_WITH_DATA, this.fightMsg);
  }

  onPlayFightDataEnd(type: number | undefined) {
    if (type === AppConst.WorldBossType) openWindow("worldboss_detail_window", { showFightResult: true });
  }

  // Badge

  /** Whether the player hasn't looked at the boss since it appeared today. */
  isRed() {
    if (!this.isOpen() || !this.isDailyTimeOpen()) return false;
    if (!SystemLock.isUnlock(UNLOCK_KEY)) return false;
    const seen = Number.parseInt(String(core.Storage.getItem(getStorageKey(), "")), 10);
    const { startTs, endTs } = this.getDailyRunTime();
    return Number.isNaN(seen) || seen < startTs || seen > endTs;
  }

  OpenViewSetRedTime() {
    core.Storage.setItem(getStorageKey(), String(ServerTime.getServerTime()));
    Notifier.trigger(GameEventType.WORLDBOSS_REDPINT_UPDATE);
  }

  onSystemUnLock() {
    const isUnlocked = SystemLock.isUnlock(UNLOCK_KEY);
    if (isUnlocked === this.isUnlocked) return;
    this.isUnlocked = isUnlocked;
    Notifier.trigger(GameEventType.WORLDBOSS_REDPINT_UPDATE);
  }

  onTimeHourLy() {
    Notifier.trigger(GameEventType.WORLDBOSS_REDPINT_UPDATE);
  }

  private parseFight({
    FightResult,
    RankInfo,
    Rank,
  }: ResponseFields<typeof ClientProtocols.WorldBossFightResult>): BossFight {
    const before = this.bestBefore ?? getPlayerRecord().WorldBossMgr?.DmgRecord;
    this.bestBefore = undefined;
    this.lastInfo = { FightDamage: before || 0, rankIdx: getOwnRank(this.players) };
    const rank = Number(Rank) || 0;
    const RankList = RankInfo ? parseEntries(BossRanking.Players, RankInfo) : [];
    if (RankInfo) this.players = { list: RankList, timeStamp: getTimestamp(RankList), selfIdx: rank };
    // Load the guilds' ranking again, because the player's guild has gained damage, too.
    if (this.guilds) this.guilds.timeStamp = 0;
    const [result, report, damage] = FightResult ?? [0, [], 0];
    if (report.length === 0) throw new Error("the response has no fight report");
    return {
      FightResult: result,
      FightInfo: report,
      FightDamage: Number(damage) || 0,
      Rank: rank,
      RankList,
    };
  }
}

/** Converts the entries of a ranking, which the server sends in order of rank. */
const parseEntries = <Type extends BossRanking>(type: Type, rankInfo: SentSnapshot) =>
  Object.values(toSnapshot(rankInfo)).map((entry) => parseEntry(type, entry as ArrayLike<unknown>));

const getTimestamp = (list: readonly unknown[]) => (list.length > 0 ? ServerTime.getServerTime() : 0);

/**
 * Rank of the player, or of their guild in the guild ranking. 0 if there is none, or if the ranking couldn't
 * be loaded.
 */
const getOwnRank = (ranking: { selfIdx: number } | undefined) => Math.max(0, ranking?.selfIdx ?? 0);

const getStorageKey = () => `WORLD_BOSS_${UserInfo.playerId}`;

function createPeriod(startTs: number, endTs: number) {
  return { timeType: ActTimeType.BEGIN_END, startTs, duration: endTs - startTs, endTs };
}

const isRunning = (time: ReturnType<typeof createPeriod>) =>
  GetTimeCmpInfoWithActTime(time).state === ActivityTimeState.running;

function createOwnEntry(): BossPlayer {
  const { PlayerUid, StringPropMgr, LineupMgr, WingsManager, DecorateManager, WorldBossMgr } =
    getPlayerRecord();
  const BlopId = Number(LineupMgr.get(AppConst.WorldBossType)?.GloopIds.values()[0]) || 0;
  return {
    Uid: PlayerUid,
    UpdateTime: ServerTime.getServerTime(),
    FightProp: GameDataPlayer.getFP(),
    ImageUrl: StringPropMgr.image_url || (UserInfo.avatarUrl ?? ""),
    Name: StringPropMgr.nick || UserInfo.userName,
    BlopId,
    WingGroupId: BlopId > 0 ? (WingsManager.GloopToWing.get(BlopId) ?? 0) : 0,
    GloopImage: StringPropMgr.gloop_image,
    UsingAvatar: DecorateManager.UsingAvatar || DEFAULT_FRAME_ID,
    UsingTitle: GameDataDecorate.usingTitle(),
    BossDamage: WorldBossMgr?.DmgRecord ?? 0,
    UsingFashion: GameDataRole.getRoleOwnDataById(BlopId)?.FashionId ?? 0,
    Progress: 0,
  };
}

const GameDataWorldBoss = new GameDataWorldBossClass();
export default GameDataWorldBoss;

bus.setModule("gamedata_worldboss", GameDataWorldBoss);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_worldboss: GameDataWorldBossClass;
  }
}
