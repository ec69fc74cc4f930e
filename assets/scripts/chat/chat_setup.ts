import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus, neighbour } from "#scripts/client_core/modules/business";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { Log } from "#scripts/client_core/reports/log";
import { I18N } from "#scripts/client_core/texts/i18n";
import { emChatChannel, type MessageListener } from "#scripts/commons/chat/im_models";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameDataSocial, socialScene } from "#scripts/game_data/gamedata_social";
import { GameEventType } from "#scripts/global/facts/game_event";
import { ask } from "#scripts/protocol/ask";
import type { ChatMessage } from "#scripts/protocol/chat_codec";
import { emChatChannelType } from "#scripts/protocol/chat_codes";
import { packProfile } from "#scripts/protocol/chat_profile";
import { ChatRules } from "./chat_rules";
import type { GameUser } from "./im/im_sdk_session";

/** Seconds: a guild that was just joined needs a moment to be known, and several changes make one update. */
const GUILD_PAUSE = 1;
const UPDATE_PAUSE = 2;

export enum DisposableJoinState {
  None = 0,
  Joined = 1,
  Joining = 2,
  Exited = 3,
  Exiting = 4,
}

const wait = (seconds: number) =>
  new Promise<void>((resolve) => scheduler.once({}, () => resolve(), seconds));

/** Lets the chat follow the game: its logins, who the player is, and the guild that he is in. */
export abstract class ChatSetup extends ChatRules {
  readonly _TAG: string = "GameDataChat";
  messageChangeKey = "";
  /** The connection has been asked for. */
  protected _init = false;
  /** The set-up that is under way. A logout forgets it. */
  private settingUp?: object;
  private readonly _disposableJoinState = new Map<emChatChannel, DisposableJoinState>();
  private readonly _updateUserInfoTimer = {};
  private waitingForUpdate: ((isUpdated: boolean) => void)[] = [];

  abstract onChatMessageChanged: MessageListener;
  protected abstract updateReportRemainTimes(): void;

  init() {
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.onInit, this);
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.updateLock, this);
    Notifier.listen(GameEventType.ON_RESTART, this.onLogout, this);
    Notifier.listen(GameEventType.ON_LOGIN_OUT, this.onLogout, this);
    this.addChatSDKListener(
      (push) => this.onNewFriend(push),
      (request) => this.onFriendApply(request),
      () => this.onChatLogin(),
    );
  }

  // Coming and going

  async onInit() {
    if (this.settingUp || !this.getSystemUnlock()) return;
    const visit = {};
    this.settingUp = visit;
    try {
      const user = await this.getUserInfo();
      if (this.settingUp !== visit) return;
      if (this.Init()) {
        this.setUserInfo(user).setupDeviceInfo(this.getDeviceInfo());
        this.messageChangeKey = this.addMessageChangeListener(this.onChatMessageChanged);
      }
      this.connectChat();
    } catch (error) {
      Log.e(this._TAG, "the chat could not start:", error);
    } finally {
      if (this.settingUp === visit) this.settingUp = undefined;
    }
  }

  connectChat() {
    if (!this.getSystemUnlock()) return;
    if (!this.isInit) return void this.onInit();
    if (this._init) return;
    this._init = true;
    // The client goes on trying by itself.
    this.connectChatRoom().catch((error) => Log.d(this._TAG, "not connected yet:", error));
  }

  updateLock() {
    this.connectChat();
  }

  onLogout() {
    try {
      this.UnInit();
      bus.FriendsMgr.UnInit();
    } catch (error) {
      Log.e(this._TAG, "the chat did not end well:", error);
    }
  }

  /** The next login may bring another player, on another server: it sets everything up anew. */
  override UnInit() {
    super.UnInit();
    this.settingUp = undefined;
    this.isInit = false;
    this._init = false;
    this.isMutiLogin = false;
    this._disposableJoinState.clear();
  }

  onChatLogin() {
    bus.FriendsMgr.onChatLogin();
    this.updateReportRemainTimes();
  }

  onNewFriend(push: ChatMessage<"FriendPush">) {
    bus.FriendsMgr.onNewFriend(push);
  }

  onFriendApply(request: ChatMessage<"FriApply">) {
    bus.FriendsMgr.onFriendApply(request);
  }

  // Who the player is

  async getGuildInfo() {
    await wait(GUILD_PAUSE);
    const nobody = { guildId: "", guildName: "" };
    if (!this.isJoinGuild()) return nobody;
    const known = neighbour("GuildManager").gameGuildInfo;
    if (known?.GuildId) return { guildId: String(known.GuildId), guildName: known.GuildName };
    const { Code, Data } = await ask("GuildMainInfo");
    if (Code !== 0 || !Data) return nobody;
    const record = new GameEntity.GameGuild();
    record.MsgReadFromBuffer(Data);
    return { guildId: String(record.GuildId), guildName: record.GuildName };
  }

  async getUserInfo(): Promise<GameUser> {
    const playerId = UserInfo.playerId ?? 0;
    const [{ guildId, guildName }, card] = await Promise.all([
      this.getGuildInfo(),
      GameDataSocial.getUserInfoById({ playerId, scene: socialScene.chat }),
    ]);
    const { userName, avatarUrl = "", snsAvatarUrl, userHeadFrame, chatTitle, bubble } = UserInfo;
    return {
      userId: playerId,
      serverId: this.getServerId(),
      language: I18N.subLang,
      level: 1,
      allianceId: guildId,
      allianceName: guildName,
      userName,
      headPic: avatarUrl || snsAvatarUrl,
      userExtra: packProfile({
        userName,
        playerId,
        userPic: avatarUrl,
        guildName,
        userHeadFrame: Number(userHeadFrame) || 0,
        title: Number(chatTitle) || 0,
        bubble: Number(bubble) || 0,
        fp: card?.Fp ?? 0,
      }),
    };
  }

  /** Of several calls the last one counts, and its end is told to all of them. */
  updateUserInfo(immediate = false): Promise<boolean> {
    if (!this.getSystemUnlock()) return Promise.resolve(false);
    scheduler.unscheduleAll(this._updateUserInfoTimer);
    scheduler.once(this._updateUserInfoTimer, () => void this.sendUserInfo(), immediate ? 0 : UPDATE_PAUSE);
    return new Promise((resolve) => this.waitingForUpdate.push(resolve));
  }

  private async sendUserInfo() {
    const waiting = this.waitingForUpdate.splice(0);
    const tell = (isUpdated: boolean) => {
      for (const resolve of waiting) resolve(isUpdated);
    };
    try {
      await this.reqUpdateUserInfo(await this.getUserInfo());
      Notifier.trigger(GameEventType.CHAT_USER_UPDATE, this.userInfo);
      tell(true);
    } catch (error) {
      Log.d(this._TAG, "the player could not be updated:", error);
      tell(false);
    }
  }

  // Channels

  async joinGuild() {
    if (!(await this.updateUserInfo(true)) || !this.allianceId) return;
    const channelType = emChatChannelType.AllianceChat;
    try {
      await this.reqJoinChannelByData([{ channelId: this.allianceId, channelType }]);
      await this.reqHistoryMsgByChannelId(channelType, this.allianceId);
    } catch (error) {
      Log.d(this._TAG, "the guild's channel:", error);
    }
  }

  leaveGuild() {
    this.clearEntranceGuild();
    return this.updateUserInfo(true);
  }

  clearEntranceGuild() {
    if (!this.isUserInAlliance()) return;
    this.reqExitChannel(emChatChannelType.AllianceChat, this.allianceId).then(
      () => Notifier.trigger(GameEventType.CHAT_CLEAR_GUILD_MSG),
      (error) => Log.d(this._TAG, "the guild's channel was not left:", error),
    );
  }

  /** Channels that end with what they are for. */
  async joinDisposableChannel(channel: emChatChannel) {
    const channelId = this.getChannelId(channel);
    const { None, Joined, Joining } = DisposableJoinState;
    const state = this._disposableJoinState.get(channel);
    if (!channelId || state === Joined || state === Joining) return;
    this._disposableJoinState.set(channel, Joining);
    try {
      await this.reqJoinDisposableChannel(channelId);
    } catch (error) {
      this._disposableJoinState.set(channel, None);
      return Log.d(this._TAG, "not joined:", channelId, error);
    }
    this._disposableJoinState.set(channel, Joined);
    this.reqHistoryMsgByChannelId(emChatChannelType.CustomDisposableChat, channelId).catch((error) =>
      Log.d(this._TAG, "no history:", channelId, error),
    );
  }

  joinSiegeChannel() {
    return this.joinDisposableChannel(emChatChannel.Siege);
  }
}
