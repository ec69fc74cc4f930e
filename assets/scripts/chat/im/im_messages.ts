import { emMessageChangePath } from "#scripts/commons/chat/im_models";
import type { ChatFields, ChatMessage } from "#scripts/protocol/chat_codec";
import { emChatChannelType, MessageType } from "#scripts/protocol/chat_codes";
import type { IMChannels } from "./im_channels";
import type { IMHistory } from "./im_history";
import type { IMListeners } from "./im_listeners";
import { IMLog } from "./im_log";
import { createResponse, IMErrorCode, type IMResponse } from "./im_response";
import type { IMSession } from "./im_session";
import { IMTimer } from "./im_timer";

const { WorldChat, AllianceChat, CustomChat, CustomDisposableChat, PrivateChat } = emChatChannelType;

type Draft = ChatFields<"MessageInfoCommonPart">;

const isJson = (text: string) => {
  try {
    JSON.parse(text);
    return true;
  } catch {
    return false;
  }
};

/** Sends messages, and receives those of other players. */
export class IMMessages {
  /** Time since the last message, by channel type. */
  private readonly chatTimer = new IMTimer();
  /** The message that was being sent when the connection was lost. It may have arrived. */
  private unconfirmed?: Draft;

  constructor(
    private readonly session: IMSession,
    private readonly channels: IMChannels,
    private readonly history: IMHistory,
    private readonly listeners: IMListeners,
  ) {}

  async reqSendChatMsg(
    channelType: number,
    channelId: string,
    content: string,
    type: MessageType,
    gameType = 0,
    receiver?: number,
  ) {
    const { session } = this;
    session.mustBeLogin();
    await this.chatLimitValidator(channelType, content, gameType);
    const commonPart = this.keepFirstSendTime({
      channelType,
      channelId,
      content,
      type,
      sendLocalTime: Math.floor(session.getNow()),
      senderUserId: session.userId,
      gameType,
      serverId: String(session.userInfo?.serverId ?? ""),
      receiverId: receiver === undefined ? "" : String(receiver),
    });
    const response = await session.request("SendMessageReq", { commonPart }).catch((error: IMResponse) => {
      if (error.errCode === IMErrorCode.ChatSDK_Ws_Close) this.unconfirmed = commonPart;
      throw error;
    });
    this.unconfirmed = undefined;
    if (response.result?.success) {
      const messageInfo = session.chatData.onSendMessage({ commonPart }, response);
      const senderInfo = session.chatData.getUserInfo(session.userId) ?? null;
      const messages = session.chatData.getHistoryChatMessageList(channelId);
      const { Send } = emMessageChangePath;
      const item = { messageInfo, senderInfo };
      this.listeners.onChatMessageChange(
        channelType,
        channelId,
        Send,
        messages,
        item,
        senderInfo,
        response.result,
      );
    }
    return response;
  }

  /**
   * Gives a resent message the time of the first attempt, so that the server recognizes it and doesn't
   * deliver it twice.
   */
  private keepFirstSendTime(draft: Draft): Draft {
    const { unconfirmed } = this;
    const isSame = unconfirmed?.channelId === draft.channelId && unconfirmed?.content === draft.content;
    return isSame ? { ...draft, sendLocalTime: unconfirmed?.sendLocalTime } : draft;
  }

  reqSendChatMsgToWorld(content: string, type: MessageType, gameType = 0) {
    return this.reqSendChatMsg(WorldChat, this.session.worldChannelId, content, type, gameType);
  }

  async reqSendChatMsgToAlliance(content: string, type: MessageType, gameType = 0) {
    this.session.mustBeLogin();
    if (!this.channels.isUserInAlliance())
      throw createResponse({ errCode: IMErrorCode.ChatLimit_Not_In_Alliance, errMsg: "i18n_12335" });
    return this.reqSendChatMsg(AllianceChat, this.session.allianceId, content, type, gameType);
  }

  reqSendChatMsgToLongTermActivity(content: string, type: MessageType, gameType = 0) {
    return this.reqSendChatMsgToCustomChannel(this.session.longTermActivityId, content, type, gameType);
  }

  reqSendChatMsgToCustomChannel(channelId: string, content: string, type: MessageType, gameType = 0) {
    return this.reqSendChatMsg(CustomChat, channelId, content, type, gameType);
  }

  reqSendChatMsgToDisposableChannel(channelId: string, content: string, type: MessageType, gameType = 0) {
    return this.reqSendChatMsg(CustomDisposableChat, channelId, content, type, gameType);
  }

  async reqSendChatMsgToPrivate(playerId: number, content: string, type: MessageType, gameType = 0) {
    this.session.mustBeLogin();
    const channelId = this.channels.changeGameUserIdToChatChannelId(playerId);
    this.session.channelData.joinChannel(PrivateChat, channelId);
    return this.reqSendChatMsg(PrivateChat, channelId, content, type, gameType, playerId);
  }

  async reqSendSystemInfo(channelType: number, channelId: string, json: string, gameType = 0) {
    this.session.mustBeLogin();
    const { ChatLimit_Param_Type_Error, ChatLimit_Param_Data_Error } = IMErrorCode;
    if (gameType <= 0) {
      const errMsg = "系统消息需要[gameType]大于0";
      throw createResponse({ errCode: ChatLimit_Param_Type_Error, errMsg, data: gameType });
    }
    if (!isJson(json)) {
      const errMsg = "系统消息json格式校验不正确";
      throw createResponse({ errCode: ChatLimit_Param_Data_Error, errMsg, data: json });
    }
    return this.reqSendChatMsg(channelType, channelId, json, MessageType.System, gameType);
  }

  /**
   * Throws an error if the message exceeds a limit. Otherwise, it counts as sent for the next check. Messages
   * that the game creates have no limits.
   */
  async chatLimitValidator(channelType: number, content: string, gameType = 0) {
    const limit = this.session.chatLimitMap?.[channelType];
    if (!limit || gameType > 0) return;
    const { lordLevel, characterCount, frequency } = limit;
    const fail = (errCode: IMErrorCode, errMsg: string, data: number) =>
      createResponse({ errCode, errMsg, data });
    if ((this.session.userInfo?.level ?? 1) < lordLevel)
      throw fail(IMErrorCode.ChatLimit_Level_Error, "不满足当前频道要求等级", lordLevel);
    if (content.length === 0) throw fail(IMErrorCode.ChatLimit_Empty_Error, "请输入消息内容", characterCount);
    if (content.length > characterCount)
      throw fail(IMErrorCode.ChatLimit_Length_Error, "长度大于聊天发送最大长度", characterCount);
    const passedSeconds = this.chatTimer.get(String(channelType)) / 1000;
    if (passedSeconds < frequency) {
      const secondsLeft = Math.ceil(frequency - passedSeconds);
      throw fail(IMErrorCode.ChatLimit_Frequency_Error, "发送过于频繁，请稍后重试", secondsLeft);
    }
    this.chatTimer.start(String(channelType));
  }

  onNewMessage(push: ChatMessage<"NewMessagePush">) {
    const { chatData, channelData } = this.session;
    const messageInfo = chatData.onPushNewMessage(push);
    if (!messageInfo?.commonPart) return;
    // Send a heartbeat, because the server considers a private message lost until this client sends
    // something.
    if (messageInfo.commonPart.channelType === PrivateChat) this.session.sendHeartBeat();
    const { senderInfo } = push;
    if (senderInfo) chatData.recordSenderInfo({ senderInfo });
    const { channelType, channelId } = messageInfo.commonPart;
    if (!channelData.isInChannel(channelType, channelId)) {
      // Load the earlier messages as well, because this can be an old conversation that the server had
      // removed from the player's list.
      channelData.joinChannel(channelType, channelId);
      this.history
        .reqHistoryMsgByChannelId(channelType, channelId)
        .catch((error) => IMLog.log("loading the history failed:", error));
    }
    const messages = chatData.getHistoryChatMessageList(channelId);
    const { Push } = emMessageChangePath;
    const item = { messageInfo, senderInfo };
    this.listeners.onChatMessageChange(channelType, channelId, Push, messages, item, senderInfo);
  }

  clear() {
    this.chatTimer.clear();
  }
}
