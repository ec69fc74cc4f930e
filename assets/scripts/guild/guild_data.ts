import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { GameEntity } from "#scripts/entity/game_entity";
import type { GameGuild, GameGuildMember } from "#scripts/entity/guild_records";
import { type Snapshot, toSnapshot } from "#scripts/entity/tracked_object";
import { handleDirtys, register_handler } from "#scripts/entity/watchers";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { GuildPosition, getGrowthRow } from "#scripts/game_data/rules/guild_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { Jump, JumpTarget } from "#scripts/global/definitions/jump";
import { ClientProtocols } from "#scripts/protocol/client_protocols";
import { messageManager } from "#scripts/protocol/message_manager";
import { sendRequestWithRetry } from "#scripts/protocol/send_request_with_retry";

/** Default maximum length of a shown name. */
const DEFAULT_MAX_LENGTH = 8;

/** The player's guild as sent by the server, and the player's position in it. */
export abstract class GuildData {
  /**
   * Text that tells the player why they left the guild. If it is empty, the reason is requested from the
   * server.
   */
  tipMsg = "";
  private guild?: GameGuild;
  private lastName = "";
  private lastLevel = 0;
  /** Player ID and guild ID at the last call of `detectGuildChange`. */
  private lastCheck = { player: 0, guild: 0 };
  /** ID of the guild that the player has just left; 0 once they have been notified. */
  private leftGuildId = 0;

  protected abstract checkGvgRed(): unknown;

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
  }

  /** The player's guild; undefined if there is none, and until the server has sent it. */
  get gameGuildInfo() {
    return this.guild;
  }

  get guildName() {
    return this.lastName;
  }

  protected get guildId() {
    return GameDataPlayer.getGamePlayer().GuildManager?.GuildId ?? 0;
  }

  protected get ownMember(): GameGuildMember | undefined {
    return this.guild?.Members.get(GameDataPlayer.getGamePlayer().PlayerUid);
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

  protected updateBadges() {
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
}

/** Text for a player who is no longer in this guild: either it was disbanded, or the player was expelled. */
async function requestLeaveReason(GuildId: number) {
  const { Code, Data } = await sendRequestWithRetry("GuildSearch", { GuildId });
  return Code === 0 && Object.keys(toSnapshot(Data)).length === 0 ? "i18n_31710046" : "i18n_911";
}
