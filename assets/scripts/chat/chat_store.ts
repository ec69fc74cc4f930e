import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import {
  type ChatItem,
  emChatChannel,
  emMessageChangePath,
  type MessageInfo,
  type MessageListener,
} from "#scripts/commons/chat/im_models";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { GameEventType } from "#scripts/global/facts/game_event";
import { GF } from "#scripts/global/facts/global_functions";
import { NAMELESS } from "#scripts/global/widgets/write_name";
import { AppConst } from "#scripts/protocol/app_const";
import {
  type ChatReportReason,
  CommonOpCode,
  chatGameType,
  emChatChannelType,
  MessageType,
} from "#scripts/protocol/chat_codes";
import { describeError } from "./chat_errors";
import { formatTime, timeLine } from "./chat_time";
import { ChatUnread } from "./chat_unread";
import type { IMResponse } from "./im/im_response";
import type { UserId } from "./im/im_sdk_messages";

/** How a message is shown; each has a cell of its own. */
export enum chatMsgKey {
  text_my = "text_my",
  text_other = "text_other",
  sys = "sys",
  charge_my = "charge_my",
  charge_other = "charge_other",
  share_my = "share_my",
  share_other = "share_other",
  bbqsos_my = "bbqsos_my",
  bbqsos_other = "bbqsos_other",
}

/** Without a key it is not shown. */
export interface StoredMessage extends MessageInfo {
  key?: chatMsgKey;
}

/** What `CHAT_REFRESH` carries. */
export interface ChatChange {
  channelType?: emChatChannel;
  channelId: string;
  isHistory: boolean;
  data: StoredMessage[];
}

/** Fights that leave room for the chat's line. */
export const chatShowFightType: readonly number[] = [
  AppConst.MainFieldType,
  AppConst.DungeonTypeBossRush,
  AppConst.DungeonTypeCoin,
  AppConst.DungeonTypeRemains,
  AppConst.DungeonTypeLamp,
];

const SYSTEM = "i18n_12667";

const MOST_REPORTS = 5;

/** The messages as the screens show them. */
export abstract class ChatStore extends ChatUnread {
  /** By channel id, oldest first. */
  private readonly _chatData = new Map<string, StoredMessage[]>();
  private _reportRemainingTimes = MOST_REPORTS;

  // Storing

  onChatMessageChanged: MessageListener = (channelType, channelId, path, list, item, _sender, result) => {
    const { Init_History, Refresh_History, Send, Push } = emMessageChangePath;
    if (path === Init_History || path === Refresh_History)
      return this.saveChatData(channelType, channelId, [...(list ?? [])], path, true);
    if (!item) return;
    if (path === Send) {
      if (result?.opCode === CommonOpCode.BlockedByOther) GF.showTip("i18n_12212");
      this.saveChatData(channelType, channelId, [item], path);
    } else if (path === Push && !this.needsFilterForPushMsg(channelType, item)) {
      this.saveChatData(channelType, channelId, [item], path);
    }
  };

  saveChatData(
    channelType: number,
    channelId: string,
    items: ChatItem[],
    path: emMessageChangePath,
    isHistory = false,
  ) {
    if (channelType === emChatChannelType.AllianceChat && !this.isJoinGuild()) return;
    if (isHistory && items.length > 0) this._chatData.delete(channelId);
    // An answer and a push can bring the same message, and so can a line that was cut.
    const known = new Set(this._chatData.get(channelId)?.map((message) => this.getMessageId(message)));
    const messages: StoredMessage[] = items
      .map(({ messageInfo }) => messageInfo)
      .filter((message) => !known.has(this.getMessageId(message)));
    if (messages.length === 0 && !isHistory) return;
    for (const message of messages) this.delChatData(message);
    this.setChatData(channelType, channelId, messages);

    const channel = this.getChannelById(channelId);
    if (channel === emChatChannel.Private && !isHistory && path !== emMessageChangePath.Send)
      this.onPrivateNews(channelId, messages.length);
    const data = messages.filter(
      ({ commonPart }) => !this.needsBlockMsg(channel, commonPart?.senderUserId ?? 0),
    );
    const change: ChatChange = { channelType: channel, channelId, isHistory, data };
    Notifier.trigger(GameEventType.CHAT_REFRESH, change);
  }

  protected onPrivateNews(channelId: string, count: number) {
    this.countUnread(channelId, (before) => before + count);
    Notifier.trigger(GameEventType.CHAT_UNREAD_SYNC);
  }

  /** Finds out how the message is shown. */
  delChatData(message: StoredMessage) {
    const { type, gameType = 0, senderUserId } = message.commonPart ?? {};
    const side = this.isMyOrOther(message.commonPart);
    if (type === MessageType.System) {
      // Any client can call its message one of the system.
      message.key = this.isSystemUid(senderUserId ?? 0) ? chatMsgKey.sys : chatMsgKey[`text_${side}`];
      return;
    }
    const isGames = type === MessageType.GameDefine;
    if (!isGames && type !== MessageType.Text) return;
    if (isGames && gameType !== chatGameType.charge) return;
    const key = chatMsgKey[`${chatGameType[gameType]}_${side}` as chatMsgKey];
    // The buyer knows what he has bought.
    if (key !== chatMsgKey.charge_my) message.key = key;
  }

  setChatData(channelType: number, channelId: string, messages: StoredMessage[]) {
    const most = this.getChannelHistoryCount(channelType) ?? SystemInfo.chatHistoryConfig.historyCount;
    const all = [...(this._chatData.get(channelId) ?? []), ...messages];
    this._chatData.set(channelId, all.slice(-most));
  }

  protected emptyChatData(channelId: string) {
    this._chatData.delete(channelId);
  }

  override UnInit() {
    super.UnInit();
    this._chatData.clear();
    this._reportRemainingTimes = MOST_REPORTS;
  }

  // Reading

  getChatData(channel: emChatChannel, playerId?: number): StoredMessage[] | undefined {
    return this._chatData.get(this.getChannelId(channel, playerId))?.filter(({ commonPart }) => {
      const sender = Number(commonPart?.senderUserId ?? 0);
      return sender !== 0 && !this.needsBlockMsg(channel, sender);
    });
  }

  protected lastMessage(channel: emChatChannel, playerId: number) {
    return this._chatData.get(this.getChannelId(channel, playerId))?.at(-1);
  }

  getChatLastMsgServerTime(channel: emChatChannel, playerId: number) {
    return Number(this.lastMessage(channel, playerId)?.serverPart?.serverTime ?? 0);
  }

  getMessageId({ serverPart }: MessageInfo) {
    return Number(serverPart?.messageId ?? 0);
  }

  isMyOrOther(commonPart: MessageInfo["commonPart"]) {
    return this.isSelf(commonPart?.senderUserId) ? "my" : "other";
  }

  needsBlockMsg(channel: emChatChannel | undefined, senderId: UserId) {
    return channel !== emChatChannel.Private && bus.FriendsMgr.isInBlack(Number(senderId));
  }

  /** There the server tells the sender, too. */
  needsFilterForPushMsg(channelType: number, { messageInfo }: ChatItem) {
    const { CustomDisposableChat, CustomChat } = emChatChannelType;
    const isTold = channelType === CustomDisposableChat || channelType === CustomChat;
    return isTold && this.isSelf(messageInfo.commonPart?.senderUserId);
  }

  isMsgSupportMenu({ key, commonPart }: StoredMessage) {
    const isText = key === chatMsgKey.text_my || key === chatMsgKey.text_other;
    return isText && commonPart?.type !== MessageType.System;
  }

  isShowChatMainFight(fightType: number) {
    return chatShowFightType.includes(fightType);
  }

  // Special messages

  getChatProductCfg(productId: string) {
    return this.findNotice((row) => row.productId === productId);
  }

  getChatShareCfg(shareItemId: string) {
    return this.findNotice((row) => row.shareData === shareItemId);
  }

  private findNotice(isMeant: (row: NoticeRow) => boolean) {
    return Object.values(ConfigLoad.ChatNoticeConfigData.getAll()).find(isMeant);
  }

  // People

  getSysUser() {
    return {
      bubble: 0,
      guildName: "",
      title: 0,
      userHeadFrame: 0,
      userPic: "19010004",
      playerId: this.getSystemUid(),
      userName: SYSTEM,
      isSys: true,
    };
  }

  /** A key for those without a name; a player's own name is to be shown as it is. */
  getUserName(senderId: UserId) {
    if (this.isSystemUid(senderId)) return SYSTEM;
    return bus.FriendsMgr.getChatUserInfoFromId(senderId)?.userName || NAMELESS;
  }

  // Times

  /** `gap`: minutes. */
  getTimeStr(before: MessageInfo | undefined, message: MessageInfo, gap = 10) {
    return timeLine(before, message, gap);
  }

  formatTime(pattern: string, milliseconds: number) {
    return formatTime(pattern, milliseconds);
  }

  // Reports

  /** Answers how many are left. A failure has been shown. */
  async report(message: MessageInfo, reasons: ChatReportReason[]) {
    const { senderUserId = 0, channelType = 0, channelId = "" } = message.commonPart ?? {};
    const { userName = "", userPic = "" } = bus.FriendsMgr.getChatUserInfoFromId(senderUserId) ?? {};
    const messageId = message.serverPart?.messageId ?? 0;
    const what = { messageId, userId: senderUserId, userName, headPic: userPic };
    try {
      this._reportRemainingTimes = await this.reqReport({ ...what, source: channelType, channelId, reasons });
      return this._reportRemainingTimes;
    } catch (error) {
      if ((error as IMResponse).errCode === CommonOpCode.NoReportRemaining) this._reportRemainingTimes = 0;
      this.checkErrCode(error as IMResponse);
      throw error;
    }
  }

  getReportRemainingTimes() {
    return this._reportRemainingTimes;
  }

  async updateReportRemainTimes() {
    try {
      this._reportRemainingTimes = await this.reqReportRemainTimes(this.userId);
    } catch (error) {
      Log.d(this._TAG, "the reports left are not known:", error);
    }
  }

  /** Tells the player what went wrong. */
  checkErrCode(error?: Partial<IMResponse>) {
    if (error) GF.showTip(describeError(error));
  }
}

type NoticeRow = ReturnType<typeof ConfigLoad.ChatNoticeConfigData.getAll>[number];
