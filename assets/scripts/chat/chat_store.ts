import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import {
  type ChatItem,
  emChatChannel,
  emMessageChangePath,
  type MessageInfo,
  type MessageListener,
} from "#scripts/commons/chat/im_models";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonOpCode, chatGameType, emChatChannelType, MessageType } from "#scripts/protocol/chat_codes";
import { chatMsgKey, getMessageId, type StoredMessage } from "./chat_kinds";
import type { ChatRules } from "./chat_rules";
import type { ChatTabs } from "./chat_tabs";
import type { UserId } from "./im/im_people";
import type { IMSdk } from "./im/im_sdk";

/** Payload of `CHAT_REFRESH`. */
export interface ChatChange {
  channelType?: emChatChannel;
  channelId: string;
  isHistory: boolean;
  data: StoredMessage[];
}

declare module "#scripts/global/definitions/event_payloads" {
  interface Payloads {
    ChatChange: ChatChange;
  }
}

/** The messages of all channels, each with the key that says how screens show it. */
export class ChatStore {
  /** By channel ID, oldest first. */
  private readonly _chatData = new Map<string, StoredMessage[]>();

  constructor(
    private readonly sdk: IMSdk,
    private readonly rules: ChatRules,
    private readonly tabs: ChatTabs,
    private readonly onPrivateMessages: (channelId: string, count: number) => void,
  ) {}

  // Storing

  onChatMessageChanged(
    ...[channelType, channelId, path, items, item, , result]: Parameters<MessageListener>
  ) {
    const { Init_History, Refresh_History, Send, Push } = emMessageChangePath;
    if (path === Init_History || path === Refresh_History)
      return this.saveChatData(channelType, channelId, [...(items ?? [])], path, true);
    if (!item) return;
    if (path === Send) {
      if (result?.opCode === CommonOpCode.BlockedByOther) GF.showTip("i18n_12212");
      this.saveChatData(channelType, channelId, [item], path);
    } else if (path === Push && !this.needsFilterForPushMsg(channelType, item)) {
      this.saveChatData(channelType, channelId, [item], path);
    }
  }

  saveChatData(
    channelType: number,
    channelId: string,
    items: ChatItem[],
    path: emMessageChangePath,
    isHistory = false,
  ) {
    if (channelType === emChatChannelType.AllianceChat && !this.rules.isJoinGuild()) return;
    if (isHistory && items.length > 0) this._chatData.delete(channelId);
    // Skip known messages: the same one may arrive in a response, in a push, and again after a lost
    // connection.
    const knownIds = new Set(this._chatData.get(channelId)?.map(getMessageId));
    const messages: StoredMessage[] = items
      .map(({ messageInfo }) => messageInfo)
      .filter((message) => !knownIds.has(getMessageId(message)));
    if (messages.length === 0 && !isHistory) return;
    for (const message of messages) this.delChatData(message);
    this.setChatData(channelType, channelId, messages);

    const channel = this.tabs.getChannelById(channelId);
    if (channel === emChatChannel.Private && !isHistory && path !== emMessageChangePath.Send)
      this.onPrivateMessages(channelId, messages.length);
    const data = messages.filter(
      ({ commonPart }) => !this.needsBlockMsg(channel, commonPart?.senderUserId ?? 0),
    );
    const change: ChatChange = { channelType: channel, channelId, isHistory, data };
    Notifier.trigger(GameEventType.CHAT_REFRESH, change);
  }

  /** Sets the key that says how the message is shown. */
  delChatData(message: StoredMessage) {
    const { type, gameType = 0, senderUserId } = message.commonPart ?? {};
    const side = this.isMyOrOther(message.commonPart);
    if (type === MessageType.System) {
      // Any client can mark its messages as system messages, so check the sender.
      message.key = this.sdk.isSystemUid(senderUserId ?? 0) ? chatMsgKey.sys : chatMsgKey[`text_${side}`];
      return;
    }
    const isFromGame = type === MessageType.GameDefine;
    if (!isFromGame && type !== MessageType.Text) return;
    if (isFromGame && gameType !== chatGameType.charge) return;
    const key = chatMsgKey[`${chatGameType[gameType]}_${side}` as chatMsgKey];
    // Don't announce the player's own purchases to the player.
    if (key !== chatMsgKey.charge_my) message.key = key;
  }

  setChatData(channelType: number, channelId: string, messages: StoredMessage[]) {
    const limit = this.sdk.getChannelHistoryCount(channelType) ?? SystemInfo.chatHistoryConfig.historyCount;
    const all = [...(this._chatData.get(channelId) ?? []), ...messages];
    this._chatData.set(channelId, all.slice(-limit));
  }

  emptyChatData(channelId: string) {
    this._chatData.delete(channelId);
  }

  clear() {
    this._chatData.clear();
  }

  // Reading

  getChatData(channel: emChatChannel, playerId?: number): StoredMessage[] | undefined {
    // Check the membership, because the chat's copy of the player's profile still contains the guild for a
    // moment after leaving.
    if (channel === emChatChannel.Guild && !this.rules.isJoinGuild()) return undefined;
    return this._chatData.get(this.tabs.getChannelId(channel, playerId))?.filter(({ commonPart }) => {
      const sender = Number(commonPart?.senderUserId ?? 0);
      return sender !== 0 && !this.needsBlockMsg(channel, sender);
    });
  }

  getLastMessage(channel: emChatChannel, playerId: number) {
    return this._chatData.get(this.tabs.getChannelId(channel, playerId))?.at(-1);
  }

  getChatLastMsgServerTime(channel: emChatChannel, playerId: number) {
    return Number(this.getLastMessage(channel, playerId)?.serverPart?.serverTime ?? 0);
  }

  isMyOrOther(commonPart: MessageInfo["commonPart"]) {
    return this.sdk.isSelf(commonPart?.senderUserId) ? "my" : "other";
  }

  needsBlockMsg(channel: emChatChannel | undefined, senderId: UserId) {
    return channel !== emChatChannel.Private && bus.FriendsMgr.isInBlack(Number(senderId));
  }

  /**
   * Whether to ignore a pushed message of an event channel or a temporary channel, because the player has
   * sent it. It was already stored when it was sent.
   */
  needsFilterForPushMsg(channelType: number, { messageInfo }: ChatItem) {
    const { CustomDisposableChat, CustomChat } = emChatChannelType;
    const isEchoed = channelType === CustomDisposableChat || channelType === CustomChat;
    return isEchoed && this.sdk.isSelf(messageInfo.commonPart?.senderUserId);
  }
}
