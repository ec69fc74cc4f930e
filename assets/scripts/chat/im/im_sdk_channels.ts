import {
  type ChannelBase,
  type ChannelData,
  emMessageChangePath,
  isDynamicChannel,
  type MessageListener,
} from "#scripts/commons/chat/im_models";
import {
  type ChatDraft,
  type ChatMessage,
  type ChatReply,
  type ChatRequestName,
  type Long,
  toLong,
} from "#scripts/protocol/chat_codec";
import {
  activityChannelId,
  emChatChannelType,
  guildChannelId,
  otherInPrivate,
  privateChannelId,
} from "#scripts/protocol/chat_codes";
import type { IMChannelData } from "./im_channel_data";
import type { IMClient } from "./im_client";
import type { IMData } from "./im_data";
import { IMLog } from "./im_log";
import { ResponseError } from "./im_response";

const { WorldChat, AllianceChat, CustomChat, CustomDisposableChat, InvalidChannelType } = emChatChannelType;

export interface IMConfig {
  appId: number;
  serverId: string;
  appVersion: string;
  sdkVersion: string;
  pf: string;
  url: string;
  /** Seconds. */
  heartBeatDelta: number;
  /** How many messages are loaded into a channel at most, by its type. */
  historyCount: Partial<Record<number, number>>;
  /** How many come at a time. */
  historyRefreshCount: Partial<Record<number, number>>;
}

/** For types that the configuration leaves out. */
const USUAL_COUNT = 50;
const USUAL_REFRESH_COUNT = 30;

/** The channels of the chat: their ids, joining and leaving them, and what was written in them before. */
export abstract class IMSdkChannels {
  isInit = false;
  appId = 0;
  userId: Long = toLong(0);
  userInfo?: ChatDraft<"UserInfo">;
  worldChannelId = "";
  longTermActivityId = "";
  protected config: IMConfig;
  protected client: IMClient;
  protected loginData?: ChatMessage<"LoginResultPush">;
  protected chatData?: IMData;
  channelData?: IMChannelData;

  /** Tells the listeners. */
  abstract onChatMessageChange: MessageListener;

  isLogin() {
    return this.isFriendLogin() && this.channelData !== undefined;
  }

  isFriendLogin() {
    return this.userInfo !== undefined && this.loginData !== undefined;
  }

  protected async mustBeInit() {
    if (!this.isInit) throw ResponseError.sdkNotInitError;
  }

  protected async mustBeLogin() {
    await this.mustBeInit();
    if (!this.isLogin()) throw ResponseError.sdkNotLoginError;
  }

  protected async mustBeFriendLogin() {
    await this.mustBeInit();
    if (!this.isFriendLogin()) throw ResponseError.sdkNotLoginError;
  }

  protected async request<Name extends ChatRequestName>(
    name: Name,
    fields: ChatDraft<Name>,
  ): Promise<ChatMessage<ChatReply<Name>>> {
    await this.mustBeInit();
    return (await this.client.sendRequest(fields, name)).data;
  }

  // Ids

  /** The guild's channel; empty without a guild. */
  get allianceId() {
    const guildId = this.userInfo?.allianceId;
    return guildId ? guildChannelId(this.appId, guildId) : "";
  }

  isUserInAlliance() {
    return Boolean(this.userInfo?.allianceId);
  }

  getChannelIdByType(type: number) {
    if (type === WorldChat) return this.worldChannelId;
    if (type === AllianceChat) return this.allianceId;
    return type === CustomChat ? this.longTermActivityId : "";
  }

  protected setWorld(worldId: string) {
    this.worldChannelId = worldId;
    this.longTermActivityId = activityChannelId(worldId);
  }

  createArenaChannelId(arena: string) {
    return `C_${this.appId}_Arean_${arena}`;
  }

  createActivityChannelId(first: string, second: string) {
    return `C_${this.appId}_${first}_${second}`;
  }

  changeGameUserIdToChatChannelId(playerId: number) {
    return privateChannelId(this.appId, Number(this.userId), Number(playerId));
  }

  changePrivateChannelIdToGameUserId(channelId: string) {
    return otherInPrivate(this.appId, channelId, Number(this.userId));
  }

  changeChannelIdToGameId(channelId: string, type: number) {
    const prefix = { [WorldChat]: "_serverId_", [AllianceChat]: "_guildId_" }[type];
    if (!prefix) return this.changePrivateChannelIdToGameUserId(channelId);
    return Number(channelId.slice(`C${this.appId}${prefix}`.length));
  }

  // Joining and leaving

  isInChannel(type: number, channelId: string) {
    return Boolean(this.channelData?.isInChannel(type, channelId));
  }

  async reqJoinChannelByData(joinReqList: ChannelBase[]) {
    return this.reqJoinChannel({ joinReqList });
  }

  async reqJoinChannel(fields: ChatDraft<"JoinChannelReq">) {
    const answer = await this.request("JoinChannelReq", fields);
    if (answer.joinResultList.length === 0) throw answer;
    for (const { result, channelType, channelId } of answer.joinResultList) {
      if (!result) continue;
      if (!result.success) throw answer;
      this.channelData?.joinChannel(channelType, channelId);
    }
    return answer;
  }

  async reqExitChannel(channelType: number, channelId: string) {
    await this.mustBeLogin();
    const answer = await this.request("ExitChannelReq", { channelList: [{ channelId, channelType }] });
    if (!answer.channelList[0]?.result?.success) throw answer;
    this.chatData?.leaveChannel(channelId);
    this.channelData?.exitChannel(channelType, channelId);
    return answer;
  }

  reqJoinDisposableChannel(channelId: string) {
    return this.reqJoinChannelByData([{ channelId, channelType: CustomDisposableChat }]);
  }

  reqExitDisposableChannel(channelId: string) {
    return this.reqExitChannel(CustomDisposableChat, channelId);
  }

  /** A group has taken the player in, or is no more. */
  async ProcessChannelUpdate({ channelData, JoinNew }: ChatMessage<"ChannelUpdatePush">) {
    const { channelBase, group } = channelData ?? {};
    if (!channelBase || !group) return;
    try {
      if (group.status) await this.reqExitChannel(channelBase.channelType, channelBase.channelId);
      else if (JoinNew) await this.joinGroup(channelData as ChannelData);
    } catch (error) {
      IMLog.error("a channel could not follow its group:", error);
    }
  }

  private async joinGroup(group: ChannelData) {
    await this.reqJoinChannelByData([group.channelBase as ChannelBase]);
    this.chatData?.addGroupChannel(group);
  }

  // What was written before

  getChannelHistoryCount(type: number) {
    return this.config?.historyCount[type];
  }

  isChannelInHistory(channelId: string) {
    return Boolean(this.chatData?.isInHistory(channelId));
  }

  getReqHistoryCount(type: number, channelId: string, wanted: number) {
    if (!this.channelData) return wanted;
    const room = this.keptOf(type) - (this.chatData?.getCurrentShowMessageNum(channelId) ?? 0);
    return Math.max(Math.min(wanted, room), 0);
  }

  async reqHistoryMsgIdsAfterJoin() {
    await this.mustBeLogin();
    const joined = this.channelData?.channelIds ?? [];
    await this.reqHistoryMsgIdsByChannelId(joined.map(({ channelId }) => channelId));
    const ignore = (error: unknown) => IMLog.log("no history was loaded:", error);
    for (const type of new Set(joined.map(({ channelType }) => channelType))) {
      if (type === InvalidChannelType) continue;
      const ids = joined.flatMap(({ channelType, channelId }) => (channelType === type ? channelId : []));
      if (isDynamicChannel(type)) this.reqHistoryMsgByChannelIds(type, ids).catch(ignore);
      else for (const id of ids) this.reqHistoryMsgByChannelId(type, id).catch(ignore);
    }
  }

  async reqHistoryMsgIdsByChannelId(channelIds: string[]) {
    await this.mustBeLogin();
    return this.reqHistoryMsgIds(Object.fromEntries(channelIds.map((id) => [id, 0])));
  }

  async reqHistoryMsgIds(channelMsgIdMap: Record<string, number>) {
    const answer = await this.request("HistoryMsgIdReq", { channelMsgIdMap, needReadMark: false });
    if (answer.channelMsgList.length === 0) throw answer;
    this.chatData?.setHistoryChannelMsgIdList(answer.channelMsgList);
    return answer;
  }

  async reqHistoryMsgByChannelId(type: number, channelId: string) {
    await this.mustBeLogin();
    const count = this.pageOf(type, channelId);
    if (count === 0) throw ResponseError.sdkNoHistoryError;
    const find = () => this.chatData?.getHistoryChannelMsgIdsByIndex(channelId, count);
    let ids = find();
    if (!ids) {
      await this.reqHistoryMsgIdsByChannelId([channelId]).catch(() => {});
      ids = find();
    }
    if (!ids?.length) throw ResponseError.sdkNoHistoryError;
    return this.reqHistoryMsg(type, ids);
  }

  async reqHistoryMsgByChannelIds(type: number, channelIds: string[]) {
    await this.mustBeLogin();
    const ids = channelIds.filter(Boolean).flatMap((channelId) => {
      const count = this.pageOf(type, channelId);
      return (count && this.chatData?.getHistoryChannelMsgIdsByIndex(channelId, count)) || [];
    });
    return this.reqHistoryMsg(type, ids);
  }

  /** The page before the one that is held. */
  async reqHistoryMsgByLastChatId(type: number, channelId: string) {
    await this.mustBeLogin();
    const count = this.pageOf(type, channelId);
    const ids = count && this.chatData?.getHistoryChannelMsgIdsByLastChatId(channelId, count);
    if (!ids || ids.length === 0) throw ResponseError.sdkNoHistoryError;
    return this.reqHistoryMsg(type, ids);
  }

  async reqHistoryMsg(type: number, msgIdList: Long[]) {
    const answer = await this.request("HistoryMsgReq", { msgIdList });
    if (!answer.result?.success) throw answer;
    const { Init_History } = emMessageChangePath;
    for (const [channelId, list] of this.chatData?.setHistoryChannelMsgList(answer) ?? [])
      this.onChatMessageChange(type, channelId, Init_History, list, undefined, undefined, answer.result);
    return answer;
  }

  /** How many messages of a channel are held at most. */
  protected keptOf = (type: number) => this.getChannelHistoryCount(type) ?? USUAL_COUNT;

  private pageOf(type: number, channelId: string) {
    const wanted = this.config.historyRefreshCount[type] ?? USUAL_REFRESH_COUNT;
    return this.getReqHistoryCount(type, channelId, wanted);
  }
}
