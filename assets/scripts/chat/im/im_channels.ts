import type { ChannelBase } from "#scripts/commons/chat/im_models";
import type { ChatFields } from "#scripts/protocol/chat_codec";
import { emChatChannelType, findPrivatePartner, getPrivateChannelId } from "#scripts/protocol/chat_codes";
import type { IMSession } from "./im_session";

const { WorldChat, AllianceChat, CustomChat, CustomDisposableChat } = emChatChannelType;

/** The IDs of channels, and requests to join and leave them. */
export class IMChannels {
  constructor(private readonly session: IMSession) {}

  // IDs

  isUserInAlliance() {
    return Boolean(this.session.userInfo?.allianceId);
  }

  getChannelIdByType(type: number) {
    if (type === WorldChat) return this.session.worldChannelId;
    if (type === AllianceChat) return this.session.allianceId;
    return type === CustomChat ? this.session.longTermActivityId : "";
  }

  createArenaChannelId(arena: string) {
    // Don't correct the spelling: all clients have to form the same ID to meet in a channel.
    return `C_${this.session.appId}_Arean_${arena}`;
  }

  createActivityChannelId(first: string, second: string) {
    return `C_${this.session.appId}_${first}_${second}`;
  }

  changeGameUserIdToChatChannelId(playerId: number) {
    return getPrivateChannelId(this.session.appId, Number(this.session.userId), Number(playerId));
  }

  changePrivateChannelIdToGameUserId(channelId: string) {
    return findPrivatePartner(this.session.appId, channelId, Number(this.session.userId));
  }

  changeChannelIdToGameId(channelId: string, type: number) {
    const prefix = { [WorldChat]: "_serverId_", [AllianceChat]: "_guildId_" }[type];
    if (!prefix) return this.changePrivateChannelIdToGameUserId(channelId);
    return Number(channelId.slice(`C${this.session.appId}${prefix}`.length));
  }

  // Joining and leaving

  isInChannel(type: number, channelId: string) {
    return this.session.channelData.isInChannel(type, channelId);
  }

  async reqJoinChannelByData(joinReqList: ChannelBase[]) {
    return this.reqJoinChannel({ joinReqList });
  }

  /** Joins channels. Rejects if one of them can't be joined, although the player has joined the others. */
  async reqJoinChannel(fields: ChatFields<"JoinChannelReq">) {
    const response = await this.session.request("JoinChannelReq", fields);
    const results = response.joinResultList;
    for (const { result, channelType, channelId } of results)
      if (result?.success) this.session.channelData.joinChannel(channelType, channelId);
    if (results.length === 0 || results.some(({ result }) => result && !result.success)) throw response;
    return response;
  }

  async reqExitChannel(channelType: number, channelId: string) {
    const { session } = this;
    session.mustBeLogin();
    const response = await session.request("ExitChannelReq", { channelList: [{ channelId, channelType }] });
    if (!response.channelList[0]?.result?.success) throw response;
    session.chatData.leaveChannel(channelId);
    session.channelData.exitChannel(channelType, channelId);
    return response;
  }

  reqJoinDisposableChannel(channelId: string) {
    return this.reqJoinChannelByData([{ channelId, channelType: CustomDisposableChat }]);
  }

  reqExitDisposableChannel(channelId: string) {
    return this.reqExitChannel(CustomDisposableChat, channelId);
  }
}
