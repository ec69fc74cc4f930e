import {
  type ChannelData,
  type ChatItem,
  getMessageTime,
  type MessageInfo,
  type SenderInfo,
} from "#scripts/commons/chat/im_models";
import type { ChatFields, ChatMessage, Long } from "#scripts/protocol/chat_codec";
import { toLong, toReceived } from "#scripts/protocol/chat_codec";
import { emChatChannelType } from "#scripts/protocol/chat_codes";

const getLongMessageId = ({ serverPart }: MessageInfo) => serverPart?.messageId ?? toLong(0);
const getMessageKey = (message: MessageInfo) => String(getLongMessageId(message));

/** Sorts message IDs, newest first. IDs increase over time. */
const compareNewestFirst = (a: Long, b: Long) => Number(BigInt(String(b)) - BigInt(String(a)));

const isEarlier = (a: MessageInfo, b: MessageInfo) =>
  (getMessageTime(a) - getMessageTime(b) || compareNewestFirst(getLongMessageId(b), getLongMessageId(a))) < 0;

/**
 * The channels, players and messages that this device knows. Each message is stored once, however often it
 * arrives. The data outlives lost connections.
 */
export class IMData {
  /** The groups, by channel ID. */
  groupChannelDataList = new Map<string, ChannelData>();
  private readonly users = new Map<string, SenderInfo>();
  private readonly messages = new Map<string, ChatItem[]>();
  /** IDs of the messages that the server had when they were last requested, by channel ID, newest first. */
  private readonly history = new Map<string, Long[]>();

  /** `getMaxMessages` returns the maximum number of messages to keep in a channel of a type. */
  constructor(private readonly getMaxMessages: (channelType: number) => number) {}

  // Users

  setSelfUserInfo(userInfo: ChatFields<"UserInfo">) {
    const sender = toReceived("SenderInfo", { userId: userInfo.userId, userInfo });
    this.recordSenderInfo({ self: sender });
  }

  getUserInfo(userId: Long | number | string) {
    return this.users.get(String(userId));
  }

  recordSenderInfo(senders: Record<string, SenderInfo>) {
    for (const sender of Object.values(senders)) this.users.set(String(sender.userId), sender);
  }

  // Groups

  setGroupChannel(channels: ChannelData[]) {
    this.groupChannelDataList.clear();
    for (const channel of channels) {
      if (channel.channelBase?.channelType === emChatChannelType.GroupChat) this.addGroupChannel(channel);
    }
  }

  addGroupChannel(channel: ChannelData) {
    if (channel.channelBase) this.groupChannelDataList.set(channel.channelBase.channelId, channel);
  }

  getGroupChannel() {
    return [...this.groupChannelDataList.values()].flatMap(({ channelBase }) => channelBase ?? []);
  }

  isOwner({ group }: ChannelData, userId: Long) {
    return String(group?.owner) === String(userId);
  }

  isOwnerOrAdmins(channel: ChannelData, userId: Long) {
    return (
      this.isOwner(channel, userId) ||
      Boolean(channel.group?.admins.some((id) => String(id) === String(userId)))
    );
  }

  // Messages

  /**
   * Stores the IDs of the messages that the server has. If some are missing here after a lost connection,
   * older stored messages are removed, because a gap in the middle would never be filled.
   */
  setHistoryChannelMsgIdList(channels: ChatMessage<"HistoryMsgIdInfo">[]) {
    for (const { channelId, messageIds } of channels) {
      const ids = [...messageIds].sort(compareNewestFirst);
      this.history.set(channelId, ids);
      const missingId = ids.find((id) => !this.isStored(channelId, id));
      const storedMessages = this.messages.get(channelId);
      if (!missingId || !storedMessages) continue;
      const isNewer = ({ messageInfo }: ChatItem) =>
        compareNewestFirst(getLongMessageId(messageInfo), missingId) < 0;
      this.messages.set(channelId, storedMessages.filter(isNewer));
    }
  }

  isInHistory(channelId: string) {
    return this.history.has(channelId);
  }

  getCurrentShowMessageNum(channelId: string) {
    return this.messages.get(channelId)?.length ?? 0;
  }

  /** IDs of the newest messages that aren't stored here; undefined if the server's messages aren't known. */
  getHistoryChannelMsgIdsByIndex(channelId: string, count: number) {
    return this.history
      .get(channelId)
      ?.filter((id) => !this.isStored(channelId, id))
      .slice(0, count);
  }

  /**
   * IDs of the messages just before the oldest stored one, or of the newest messages if none is stored.
   * Undefined if the server's messages aren't known.
   */
  getHistoryChannelMsgIdsByLastChatId(channelId: string, count: number) {
    const ids = this.history.get(channelId);
    const oldest = this.messages.get(channelId)?.[0]?.messageInfo.serverPart?.messageId;
    if (!ids || !oldest) return ids?.slice(0, count);
    return ids.filter((id) => compareNewestFirst(id, oldest) > 0).slice(0, count);
  }

  /** Stores messages. Returns all stored messages of the channels that they belong to. */
  setHistoryChannelMsgList({ messageList }: ChatMessage<"HistoryMsgRet">) {
    const changedIds = new Set<string>();
    for (const { messageInfo, senderInfo } of messageList) {
      if (!messageInfo?.commonPart) continue;
      if (senderInfo) this.recordSenderInfo({ senderInfo });
      this.store({ messageInfo, senderInfo });
      changedIds.add(messageInfo.commonPart.channelId);
    }
    return new Map(
      [...changedIds].map((channelId) => [channelId, this.getHistoryChatMessageList(channelId)]),
    );
  }

  onSendMessage({ commonPart }: ChatFields<"SendMessageReq">, response: ChatMessage<"SendMessageRet">) {
    const { messageId, serverTime } = response;
    const messageInfo = toReceived("MessageInfo", { commonPart, serverPart: { messageId, serverTime } });
    const senderInfo = this.getUserInfo(String(commonPart?.senderUserId)) ?? null;
    this.store({ messageInfo, senderInfo });
    return messageInfo;
  }

  /**
   * Stores a pushed message. Returns undefined for a known one, because the server resends those that may
   * have been lost.
   */
  onPushNewMessage({ messageInfo, senderInfo }: ChatMessage<"NewMessagePush">) {
    if (!messageInfo?.commonPart) return undefined;
    if (this.isStored(messageInfo.commonPart.channelId, getLongMessageId(messageInfo))) return undefined;
    this.store({ messageInfo, senderInfo });
    return messageInfo;
  }

  getHistoryChatMessageList(channelId: string): ChatItem[] {
    return [...(this.messages.get(channelId) ?? [])];
  }

  leaveChannel(channelId: string) {
    this.messages.delete(channelId);
    this.history.delete(channelId);
    this.groupChannelDataList.delete(channelId);
  }

  clear() {
    this.messages.clear();
    this.history.clear();
    this.users.clear();
    this.groupChannelDataList.clear();
  }

  private isStored(channelId: string, id: Long) {
    return Boolean(
      this.messages.get(channelId)?.some(({ messageInfo }) => getMessageKey(messageInfo) === String(id)),
    );
  }

  private store(item: ChatItem) {
    const { channelId = "", channelType = 0 } = item.messageInfo.commonPart ?? {};
    const others = this.getHistoryChatMessageList(channelId).filter(
      ({ messageInfo }) => getMessageKey(messageInfo) !== getMessageKey(item.messageInfo),
    );
    const index = others.findLastIndex(({ messageInfo }) => isEarlier(messageInfo, item.messageInfo));
    others.splice(index + 1, 0, item);
    this.messages.set(channelId, others.slice(-this.getMaxMessages(channelType)));
  }
}
