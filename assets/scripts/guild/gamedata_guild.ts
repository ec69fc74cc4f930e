import { providers } from "#scripts/global/definitions/providers";
import "./guild_settings";
import { getGuildBossHealth } from "#scripts/battle/definitions/guild_boss_facts";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus, getFeature } from "#scripts/client_core/modules/business";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GameGuild, GameGuildMember } from "#scripts/entity/guild_records";
import { type Snapshot, toSnapshot } from "#scripts/entity/tracked_object";
import { handleDirtys, register_handler } from "#scripts/entity/watchers";
import { GetTimeCmpInfoWithActTime } from "#scripts/game_data/activities/act_time_rules";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GuildPosition, getBossDamageShare, getGrowthRow } from "#scripts/game_data/rules/guild_rules";
import { GVGParamEnum, GVGTimeNodeType, type WarCondition } from "#scripts/game_data/rules/guild_war_rules";
import { ActivityTimeState, GuildMasteryType, SubscribeIds } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { Util } from "#scripts/global/definitions/util";
import { openWindow } from "#scripts/global/windows/open_window";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import type { ResponseFields } from "#scripts/protocol/message_fields";
import { messageManager } from "#scripts/protocol/message_manager";
import { sendRequest } from "#scripts/protocol/send_request";
import { sendRequestOnce } from "#scripts/protocol/send_request_once";
import { sendRequestWithRetry } from "#scripts/protocol/send_request_with_retry";

/** Default maximum length of a shown name. */
const DEFAULT_MAX_LENGTH = 8;

const MONDAY = 1;

/** The guild boss being fought, with the guild's total damage to it when the fight began. */
interface BossFight {
  id: number;
  damage: number;
}

/** Data manager for the player's guild, used by all features. */
export class GuildManagerClass {
  private guild?: GameGuild;
  private lastName = "";
  private lastLevel = 0;
  /** Player ID and guild ID at the last call of `detectGuildChange`. */
  private lastCheck = { player: 0, guild: 0 };
  /** ID of the guild that the player has just left; 0 once they have been notified. */
  private leftGuildId = 0;
  /**
   * Text that tells the player why they left the guild. If it is empty, the reason is requested from the
   * server.
   */
  tipMsg = "";
  private canSignUpOrFight = false;
  private bossFight?: BossFight;

  init() {
    messageManager.listen(ClientProtocols.GuildSynData, this.onGuildChanged, this);
    // Load the guild again after each login, because changes aren't sent while the connection is lost.
    for (const login of [GameEventType.GAME_PLAYER_INIT, "Reconnect"] as const)
      Notifier.listen(login, this.reload, this);
    register_handler("PlayerGuildManager", "SignTime", () => this.updateBadges());
    register_handler("GamePlayer", "GuildManager", () => {
      this.detectGuildChange();
      this.reportPlayerInfo();
      this.updateGuild();
    });
    register_handler("PlayerGuildManager", "GuildId", () => Notifier.trigger(GameEventType.GUILD_ID_UPDATE));
    Notifier.listen(GameEventType.TIME_HOURLY, this.checkGvgRed, this);
  }

  /** The player's guild; undefined if there is none, and until the server has sent it. */
  get gameGuildInfo() {
    return this.guild;
  }

  get guildName() {
    return this.lastName;
  }

  private get guildId() {
    return GameDataPlayer.getGamePlayer().GuildManager?.GuildId ?? 0;
  }

  private get ownMember(): GameGuildMember | undefined {
    return this.guild?.Members.get(GameDataPlayer.getGamePlayer().PlayerUid);
  }

  private get memberList() {
    return this.gameGuildInfo?.Members.values() ?? [];
  }

  isRoleFull() {
    const { GuildLevel = 0, MemberCount = 0 } = this.guild ?? {};
    return MemberCount >= (getGrowthRow(ConfigLoad.GuildGrowConfigData, GuildLevel)?.Count ?? 0);
  }

  formatName(name = "", maxLength = DEFAULT_MAX_LENGTH) {
    return name.vk_cut(maxLength, "...");
  }

  gotoGuildView() {
    Jump.to(JumpTarget.GuildView);
  }

  // Updates from the server

  async c2sGetMyGuildData() {
    const { Code, Data } = await sendRequestWithRetry("GuildMainInfo");
    if (Code !== 0 || !Data) return undefined;
    const guild = new GameEntity.GameGuild();
    guild.MsgReadFromBuffer(Data);
    this.initGameGulid(guild);
    return guild;
  }

  initGameGulid(guild: GameGuild) {
    this.guild = guild;
    this.lastName = guild.GuildName;
    this.updateBadges();
    Notifier.trigger(GameEventType.GUILD_INFO_INIT);
  }

  private onGuildChanged({ Buff }: { Buff?: Snapshot }) {
    const { guild, lastName } = this;
    if (!guild || !Buff) return;
    guild.MsgReadFromBuffer(Buff);
    handleDirtys(guild);
    this.lastName = guild.GuildName;
    // The chat shows the guild's name, so update it there immediately.
    if (lastName && lastName !== guild.GuildName) getFeature("ChatMgr").updateUserInfo(true);
    Notifier.trigger(GameEventType.GUILD_INFO_UPDATA, guild);
    this.updateBadges();
  }

  /**
   * Joins the guild's chat, unless the guild's data has already loaded. For a player without a guild, clears
   * the guild's data and leaves its chat.
   */
  private updateGuild() {
    if (this.guildId <= 0) {
      this.guild = undefined;
      this.lastName = "";
      this.updateLevel();
      void getFeature("ChatMgr").leaveGuild();
    } else if (!this.guild) void getFeature("ChatMgr").joinGuild();
  }

  private detectGuildChange() {
    const { lastCheck, guildId } = this;
    const { PlayerUid } = GameDataPlayer.getGamePlayer();
    const isSamePlayer = lastCheck.player === PlayerUid;
    const wasInGuild = isSamePlayer && lastCheck.guild > 0;
    this.leftGuildId = wasInGuild && guildId <= 0 ? lastCheck.guild : 0;
    // Load a guild that the player has joined while playing, for its badges. After a login, the hall requests
    // it.
    if (isSamePlayer && guildId > 0 && guildId !== lastCheck.guild) void this.c2sGetMyGuildData();
    this.lastCheck = { player: PlayerUid, guild: guildId };
    // Clear the reason for leaving the last guild, because it is outdated.
    if (!wasInGuild && guildId > 0) this.tipMsg = "";
  }

  /**
   * Notifies the screens of a change in the player's guild data. If the player has just left their guild, the
   * guild's page tells them why. If that page was never opened, this method does.
   */
  private reportPlayerInfo() {
    Notifier.trigger(GameEventType.GUILD_PLAYER_INFO);
    void this.takeLeaveReason()?.then((reason) => GF.showTip(reason));
  }

  /** Returns why the player has just left the guild; undefined if they haven't, or have been notified. */
  takeLeaveReason(): Promise<string> | undefined {
    const { leftGuildId, tipMsg } = this;
    if (!leftGuildId) return undefined;
    this.leftGuildId = 0;
    this.tipMsg = "";
    return tipMsg ? Promise.resolve(tipMsg) : requestLeaveReason(leftGuildId);
  }

  private reload() {
    this.detectGuildChange();
    if (this.leftGuildId) this.reportPlayerInfo();
    if (!this.guild) return;
    // Drop the guild's data if the player has left the guild while offline, or if another player has logged
    // in.
    if (this.guild.GuildId !== this.guildId) this.guild = undefined;
    if (this.isJoinGuild()) void this.c2sGetMyGuildData();
  }

  /** Reports a change in the guild's level, because it unlocks some features. */
  private updateLevel() {
    const level = this.guild?.GuildLevel ?? 0;
    if (level === this.lastLevel) return;
    this.lastLevel = level;
    Notifier.trigger(GameEventType.SYSTEM_UNLOCK);
  }

  private updateBadges() {
    this.updateLevel();
    Notifier.trigger(GameEventType.GUILD_REDPOINT);
    this.checkGvgRed();
  }

  // The player's position in the guild

  isJoinGuild() {
    return this.guildId > 0;
  }

  isPresident() {
    const { guild } = this;
    return guild !== undefined && guild.PresidentRoleId === GameDataPlayer.getGamePlayer().PlayerUid;
  }

  bVice() {
    return this.ownPosition === GuildPosition.Vice;
  }

  get ownPosition(): GuildPosition {
    return this.ownMember?.Position ?? GuildPosition.Member;
  }

  /** Whether the player can manage members and settings. */
  isAuthority() {
    return this.isPresident() || this.bVice();
  }

  /** Whether the player can manage this member of their guild. */
  canManage({ PlayerUid, Position }: GameGuildMember) {
    const isOwnGuild = this.guild?.Members.get(PlayerUid) !== undefined;
    return isOwnGuild && this.isAuthority() && this.ownPosition < Position;
  }

  // Badges

  /** Whether the player is in a guild, but hasn't signed in there yet on this calendar day. */
  isSignRed() {
    const { GuildManager } = GameDataPlayer.getGamePlayer();
    return this.isJoinGuild() && GuildManager.SignTime < ServerTime.getCurDayStartTime().msec;
  }

  isScienceRed() {
    const { Common, Break } = GuildMasteryType;
    return (
      this.isJoinGuild() &&
      [Common, Break].some((kind) => getFeature("gamedata_guild_mastery").isMasteryTypeRed(kind))
    );
  }

  isApplicationRed() {
    const applicants = this.gameGuildInfo?.ApplyMembers.keys() ?? [];
    return this.isJoinGuild() && this.isPresident() && applicants.length > 0;
  }

  isRed(includesScience = true) {
    return this.isSignRed() || this.isApplicationRed() || (includesScience && this.isScienceRed());
  }

  isBossRed() {
    return this.isJoinGuild() && GF.isTodayCheck(getBossStorageKey(), SystemInfo.localHourRed.guildBoss);
  }

  /** Records that the player has looked at the boss today. */
  setBossTodayCheck() {
    GF.setTodayCheck(getBossStorageKey());
  }

  isGvgRed() {
    return this.canSignUpOrFight && !getFeature("GameDataGVG").enterGvgCount;
  }

  /**
   * Updates the guild war's badge. It shows if the player can still sign up, or has signed up for the war
   * that is running. It disappears once they open the map.
   */
  async checkGvgRed() {
    this.canSignUpOrFight = await this.checkCanSignUpOrFight();
    Notifier.trigger(GameEventType.GUILD_GVG_REDPOINT);
  }

  private async checkCanSignUpOrFight() {
    if (!this.canShowGvgEntrance() || !this.isJoinGuild()) return false;
    const [signUp, preview, end] = [
      GVGTimeNodeType.Signup,
      GVGTimeNodeType.Preview,
      GVGTimeNodeType.GVGEnd,
    ].map((phase) => getFeature("GameDataGVG").convertTimeNode2ActTime(phase));
    if (!signUp || !preview || !end) return false;
    const now = ServerTime.getServerTime();
    const isSignUp = GetTimeCmpInfoWithActTime(signUp, now).state === ActivityTimeState.running;
    const isWar = now >= (preview.startTs ?? 0) && now <= (end.startTs ?? 0);
    if (!isSignUp && !isWar) return false;
    if (!this.gameGuildInfo && !(await this.c2sGetMyGuildData())) return false;
    const hasSignedUp = this.isSelfGvgSignUpTimeValid();
    if (!isSignUp) return hasSignedUp;
    return !hasSignedUp && this.warConditions.every(({ result }) => result);
  }

  // The guild boss

  getCurBossId() {
    return this.gameGuildInfo?.GuildExpeditionBossManager.CurBossId ?? 1;
  }

  setBattleBossData(fight: BossFight) {
    this.bossFight = fight;
  }

  getBattleBossData() {
    return this.bossFight;
  }

  /**
   * Returns the health that the boss has lost in a running fight. `damage` is the player's damage so far.
   * `elapsedShare` is the share of the fight's duration that has passed.
   */
  getBossLoss(damage: number, elapsedShare: number) {
    const powers = this.gameGuildInfo?.Members.values().map(({ Fp }) => Fp) ?? [];
    return (
      getGuildBossHealth(this.bossFight?.id ?? 0) *
      elapsedShare *
      getBossDamageShare(damage / elapsedShare, Math.max(...powers))
    );
  }

  // The guild war

  canShowGvgEntrance() {
    return getFeature("GameDataGVG").isServerOpen();
  }

  /** Conditions that the guild has to meet before its members can sign up. */
  get warConditions() {
    return [this.getGuildCount(), this.getGuildFp(), this.getGuildSignup()];
  }

  getGuildCount() {
    const { MemberCount = 0 } = this.gameGuildInfo ?? {};
    return createCondition("i18n_11727", GVGParamEnum.SIGN_MEMBER_NUM, MemberCount);
  }

  getGuildFp() {
    const format = (power: number) => Util.formatNumber(power);
    return createCondition("i18n_11728", GVGParamEnum.SIGN_FP, this.getGuildTotalFp(), format);
  }

  getGuildTotalFp() {
    return this.memberList.reduce((sum, { Fp }) => sum + (Fp || 0), 0);
  }

  /** This condition counts the members' daily sign-ins to the guild, not their sign-ups for the war. */
  getGuildSignup() {
    const { SignCountWeek = 0 } = this.gameGuildInfo ?? {};
    return createCondition("i18n_11729", GVGParamEnum.SIGN_REGISTER_NUM, SignCountWeek);
  }

  /** Time of the player's last sign-up, in milliseconds; 0 if there was none. */
  getSelfGVGSignupTime() {
    return this.ownMember?.MemGVGSignupTime ?? 0;
  }

  isSelfGvgSignUpTimeValid() {
    return this.isThisWeek(this.getSelfGVGSignupTime());
  }

  getGvgSignCnt() {
    return this.memberList.filter(({ MemGVGSignupTime }) => this.isThisWeek(MemGVGSignupTime)).length;
  }

  /** Whether a sign-up is for this week's war. `signUp` is a timestamp in milliseconds. */
  isThisWeek(signUp: number) {
    return signUp >= ServerTime.getWeekDayZeroTime(MONDAY).msec;
  }

  /** Signs up for the war. Calls back even if the server refuses, but only once for repeated taps. */
  async c2sGVGSignUp(callback: (response: ResponseFields<typeof ClientProtocols.GVGSignUp>) => void) {
    const response = await sendRequestOnce("GVGSignUp");
    if (!response) return;
    callback(response);
    Notifier.trigger(GameEventType.GVG_ACT_TIME_UPDATE);
  }

  async c2sGVGGetEnemy(callback: (response: ResponseFields<typeof ClientProtocols.GVGGetEnemy>) => void) {
    callback(await sendRequest("GVGGetEnemy"));
  }

  /** Offers to notify the player when the war begins. */
  checkGVGSubscribe() {
    const subscriptions = getFeature("gamedata_subscribe");
    if (!SystemInfo.showGVGSubscribe || subscriptions.isOpen(SubscribeIds.guild)) return;
    const accept = () => {
      Notifier.listen(GameEventType.SUBSCRIBE_STATE, this.onSubscribed, this, true);
      subscriptions.switch(subscriptions.adKey([SubscribeIds.guild]));
    };
    openWindow("msg_box_window", {
      content: "i18n_8000762",
      showCancel: false,
      btns: [{ content: "i18n_8000763", callback: accept }],
    });
  }

  private onSubscribed() {
    GF.showTip("i18n_8001014");
    void sendRequest("GVGSubScribe");
  }
}

/** Text for a player who is no longer in this guild: either it was disbanded, or the player was expelled. */
async function requestLeaveReason(GuildId: number) {
  const { Code, Data } = await sendRequestWithRetry("GuildSearch", { GuildId });
  return Code === 0 && Object.keys(toSnapshot(Data)).length === 0 ? "i18n_31710046" : "i18n_911";
}

const getBossStorageKey = () => `guild_boss_day_check_${GameDataPlayer.getGamePlayer().PlayerUid}`;

function createCondition(
  text: string,
  param: GVGParamEnum,
  current: number,
  format: (count: number) => string = String,
): WarCondition {
  const needed = Number(getFeature("GameDataGVG").getGvgParamValue(param) ?? 0);
  return { txt: `${text}(${format(current)},${format(needed)})`, result: needed <= current };
}

export const GuildManager = new GuildManagerClass();

providers.getGuildLevel = () => GuildManager.gameGuildInfo?.GuildLevel;

bus.setModule("GuildManager", GuildManager);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    GuildManager: GuildManagerClass;
  }
}
