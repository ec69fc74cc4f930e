import { scheduler } from "#engine/scheduler";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { emChatChannel } from "#scripts/commons/chat/im_models";
import { GameEntity } from "#scripts/entity/game_entity";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { emChatChannelType } from "#scripts/protocol/chat_codes";
import { sendRequestWithRetry } from "#scripts/protocol/send_request_with_retry";
import type { ChatIdentity, OwnGuild } from "./chat_identity";
import { ChatLog } from "./chat_log";
import type { ChatRules } from "./chat_rules";
import type { ChatTabs } from "./chat_tabs";
import type { IMSdk } from "./im/im_sdk";

const { AllianceChat, CustomDisposableChat } = emChatChannelType;

/**
 * Seconds to wait before reading the player's guild, because its data isn't available right after joining.
 */
const GUILD_DATA_DELAY_SECONDS = 1;

export enum DisposableJoinState {
  None = 0,
  Joined = 1,
  Joining = 2,
  Exited = 3,
  Exiting = 4,
}

/** Channels that the player joins and leaves during the game: the guild's, and temporary ones. */
export class ChatRooms {
  private readonly _disposableJoinState = new Map<emChatChannel, DisposableJoinState>();

  constructor(
    private readonly sdk: IMSdk,
    private readonly rules: ChatRules,
    private readonly tabs: ChatTabs,
    private readonly identity: ChatIdentity,
  ) {}

  async getGuildInfo(): Promise<OwnGuild> {
    await scheduler.wait(GUILD_DATA_DELAY_SECONDS);
    const noGuild = { guildId: "", guildName: "" };
    if (!this.rules.isJoinGuild()) return noGuild;
    const guild = getFeature("GuildManager").gameGuildInfo;
    if (guild?.GuildId) return { guildId: String(guild.GuildId), guildName: guild.GuildName };
    const { Code, Data } = await sendRequestWithRetry("GuildMainInfo");
    if (Code !== 0 || !Data) return noGuild;
    const record = new GameEntity.GameGuild();
    record.MsgReadFromBuffer(Data);
    return { guildId: String(record.GuildId), guildName: record.GuildName };
  }

  async joinGuild() {
    if (!(await this.identity.updateUserInfo(true))) return;
    const channelId = this.sdk.allianceId;
    if (!channelId) return;
    try {
      await this.sdk.reqJoinChannelByData([{ channelId, channelType: AllianceChat }]);
      await this.sdk.reqHistoryMsgByChannelId(AllianceChat, channelId);
    } catch (error) {
      ChatLog.log("joining the guild channel failed:", error);
    }
  }

  leaveGuild() {
    this.clearEntranceGuild();
    return this.identity.updateUserInfo(true);
  }

  clearEntranceGuild() {
    if (!this.sdk.isUserInAlliance()) return;
    this.sdk.reqExitChannel(AllianceChat, this.sdk.allianceId).then(
      () => Notifier.trigger(GameEventType.CHAT_CLEAR_GUILD_MSG),
      (error) => ChatLog.log("leaving the guild channel failed:", error),
    );
  }

  async joinDisposableChannel(channel: emChatChannel) {
    const channelId = this.tabs.getChannelId(channel);
    const { None, Joined, Joining } = DisposableJoinState;
    const state = this._disposableJoinState.get(channel);
    if (!channelId || state === Joined || state === Joining) return;
    this._disposableJoinState.set(channel, Joining);
    try {
      await this.sdk.reqJoinDisposableChannel(channelId);
    } catch (error) {
      this._disposableJoinState.set(channel, None);
      return ChatLog.log("joining the channel failed:", channelId, error);
    }
    this._disposableJoinState.set(channel, Joined);
    this.sdk
      .reqHistoryMsgByChannelId(CustomDisposableChat, channelId)
      .catch((error) => ChatLog.log("loading the history failed:", channelId, error));
  }

  joinSiegeChannel() {
    return this.joinDisposableChannel(emChatChannel.Siege);
  }

  clear() {
    this._disposableJoinState.clear();
  }
}
