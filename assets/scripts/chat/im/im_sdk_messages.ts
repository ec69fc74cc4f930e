import {
  emMessageChangePath,
  type MessageListener,
  type SenderInfo,
  type UserInfo,
} from "#scripts/commons/chat/im_models";
import { type ChatDraft, type ChatMessage, type Long, toLong } from "#scripts/protocol/chat_codec";
import { emChatChannelType, MessageType, SYSTEM_USER } from "#scripts/protocol/chat_codes";
import { IMLog } from "./im_log";
import { IMErrorCode, type IMResponse, response } from "./im_response";
import { IMSdkSession } from "./im_sdk_session";

const { WorldChat, AllianceChat, CustomChat, CustomDisposableChat, PrivateChat } = emChatChannelType;

/** A user id as the game or as the chat has it. */
export type UserId = Long | number | string;

type Draft = ChatDraft<"MessageInfoCommonPart">;

const isJson = (text: string) => {
  try {
    JSON.parse(text);
    return true;
  } catch {
    return false;
  }
};

/** Sending, and everything that comes unasked. */
export abstract class IMSdkMessages extends IMSdkSession {
  private readonly messageListeners = new Map<string, MessageListener>();
  /** Sent when the line broke: nobody knows whether it arrived. */
  private unsure?: Draft;

  // Listeners

  addMessageChangeListener(listener: MessageListener) {
    const key = crypto.randomUUID();
    this.messageListeners.set(key, listener);
    return key;
  }

  removeMessageChangeListener(key: string) {
    this.messageListeners.delete(key);
  }

  protected dropMessageListeners() {
    this.messageListeners.clear();
  }

  onChatMessageChange: MessageListener = (...change) => {
    for (const listener of [...this.messageListeners.values()]) listener(...change);
  };

  // Sending

  async reqSendChatMsg(
    channelType: number,
    channelId: string,
    content: string,
    type: MessageType,
    gameType = 0,
    receiver?: number,
  ) {
    await this.mustBeLogin();
    await this.chatLimitValidator(channelType, content, gameType);
    const commonPart = this.sameAgain({
      channelType,
      channelId,
      content,
      type,
      sendLocalTime: Math.floor(this.getNow()),
      senderUserId: this.userId,
      gameType,
      serverId: String(this.userInfo?.serverId ?? ""),
      receiverId: receiver === undefined ? "" : String(receiver),
    });
    const answer = await this.request("SendMessageReq", { commonPart }).catch((error: IMResponse) => {
      if (error.errCode === IMErrorCode.ChatSDK_Ws_Close) this.unsure = commonPart;
      throw error;
    });
    this.unsure = undefined;
    if (answer.result?.success && this.chatData) {
      const messageInfo = this.chatData.onSendMessage({ commonPart }, answer);
      const senderInfo = this.chatData.getUserInfo(this.userId) ?? null;
      const list = this.chatData.getHistoryChatMessageList(channelId);
      const { Send } = emMessageChangePath;
      const item = { messageInfo, senderInfo };
      this.onChatMessageChange(channelType, channelId, Send, list, item, senderInfo, answer.result);
    }
    return answer;
  }

  /** By its time the server knows a message that it has already, and does not spread it twice. */
  private sameAgain(draft: Draft): Draft {
    const { unsure } = this;
    const isSame = unsure?.channelId === draft.channelId && unsure?.content === draft.content;
    return isSame ? { ...draft, sendLocalTime: unsure?.sendLocalTime } : draft;
  }

  reqSendChatMsgToWorld(content: string, type: MessageType, gameType = 0) {
    return this.reqSendChatMsg(WorldChat, this.worldChannelId, content, type, gameType);
  }

  async reqSendChatMsgToAlliance(content: string, type: MessageType, gameType = 0) {
    await this.mustBeLogin();
    if (!this.isUserInAlliance())
      throw response({ errCode: IMErrorCode.ChatLimit_Not_In_Alliance, errMsg: "i18n_12335" });
    return this.reqSendChatMsg(AllianceChat, this.allianceId, content, type, gameType);
  }

  reqSendChatMsgToLongTermActivity(content: string, type: MessageType, gameType = 0) {
    return this.reqSendChatMsgToCustomChannel(this.longTermActivityId, content, type, gameType);
  }

  reqSendChatMsgToCustomChannel(channelId: string, content: string, type: MessageType, gameType = 0) {
    return this.reqSendChatMsg(CustomChat, channelId, content, type, gameType);
  }

  reqSendChatMsgToDisposableChannel(channelId: string, content: string, type: MessageType, gameType = 0) {
    return this.reqSendChatMsg(CustomDisposableChat, channelId, content, type, gameType);
  }

  async reqSendChatMsgToPrivate(playerId: number, content: string, type: MessageType, gameType = 0) {
    await this.mustBeLogin();
    const channelId = this.changeGameUserIdToChatChannelId(playerId);
    this.channelData?.joinChannel(PrivateChat, channelId);
    return this.reqSendChatMsg(PrivateChat, channelId, content, type, gameType, playerId);
  }

  async reqSendSystemInfo(channelType: number, channelId: string, json: string, gameType = 0) {
    await this.mustBeLogin();
    const { ChatLimit_Param_Type_Error, ChatLimit_Param_Data_Error } = IMErrorCode;
    if (gameType <= 0) {
      const errMsg = "系统消息需要[gameType]大于0";
      throw response({ errCode: ChatLimit_Param_Type_Error, errMsg, data: gameType });
    }
    if (!isJson(json)) {
      const errMsg = "系统消息json格式校验不正确";
      throw response({ errCode: ChatLimit_Param_Data_Error, errMsg, data: json });
    }
    return this.reqSendChatMsg(channelType, channelId, json, MessageType.System, gameType);
  }

  /** Throws the limit that the message breaks. One that keeps them all counts as sent. */
  async chatLimitValidator(channelType: number, content: string, gameType = 0) {
    const limit = this.chatLimitMap?.[channelType];
    if (!limit || gameType > 0) return;
    const { lordLevel, characterCount, frequency } = limit;
    const fail = (errCode: IMErrorCode, errMsg: string, data: number) => response({ errCode, errMsg, data });
    if ((this.userInfo?.level ?? 1) < lordLevel)
      throw fail(IMErrorCode.ChatLimit_Level_Error, "不满足当前频道要求等级", lordLevel);
    if (content.length === 0) throw fail(IMErrorCode.ChatLimit_Empty_Error, "请输入消息内容", characterCount);
    if (content.length > characterCount)
      throw fail(IMErrorCode.ChatLimit_Length_Error, "长度大于聊天发送最大长度", characterCount);
    const passed = this.chatTimer.get(String(channelType)) / 1000;
    if (passed < frequency) {
      const left = Math.ceil(frequency - passed);
      throw fail(IMErrorCode.ChatLimit_Frequency_Error, "发送过于频繁，请稍后重试", left);
    }
    this.chatTimer.start(String(channelType));
  }

  // Pushes

  onRecvPush({ msgId, data }: IMResponse) {
    const handler = this.pushHandlers[msgId];
    if (handler) handler(data as never);
    else IMLog.log("未处理的push消息：", msgId);
  }

  private readonly pushHandlers: Record<string, (push: never) => void> = {
    LoginResultPush: (push: ChatMessage<"LoginResultPush">) => this.onLoginResult(push),
    InitPush: (push: ChatMessage<"InitPush">) => void this.onInitPush(push),
    NewMessagePush: (push: ChatMessage<"NewMessagePush">) => this.onNewMessage(push),
    AnotherLoginPush: ({ uid }: ChatMessage<"AnotherLoginPush">) => {
      if (!this.isSelf(uid)) return;
      IMLog.log("the account came in elsewhere");
      this.isMutiLogin = true;
    },
    FriendPush: (push: ChatMessage<"FriendPush">) => this.newFriendPush?.(push),
    FriApply: (push: ChatMessage<"FriApply">) => this.reqAddFriendPush?.(push),
    ChannelUpdatePush: (push: ChatMessage<"ChannelUpdatePush">) => {
      this.channelUpdatePush?.(push);
      void this.ProcessChannelUpdate(push);
    },
    NewMessageListPush: () => IMLog.log("NewMessageListPush"),
    DeleteHistoryPush: () => {},
  };

  private onNewMessage(push: ChatMessage<"NewMessagePush">) {
    const messageInfo = this.chatData?.onPushNewMessage(push);
    if (!this.chatData || !messageInfo?.commonPart) return;
    const { senderInfo } = push;
    if (senderInfo) this.chatData.recordSenderInfo({ senderInfo });
    const { channelType, channelId } = messageInfo.commonPart;
    if (!this.isInChannel(channelType, channelId)) {
      // Somebody writes who was silent for long, or for ever: what was said before belongs to it.
      this.channelData?.joinChannel(channelType, channelId);
      this.reqHistoryMsgByChannelId(channelType, channelId).catch((error) =>
        IMLog.log("no history was loaded:", error),
      );
    }
    const list = this.chatData.getHistoryChatMessageList(channelId);
    const { Push } = emMessageChangePath;
    this.onChatMessageChange(channelType, channelId, Push, list, { messageInfo, senderInfo }, senderInfo);
  }

  // People

  async reqUserList(userIdList: Long[]): Promise<UserInfo[]> {
    await this.mustBeFriendLogin();
    const { resultList } = await this.request("UserInfoReq", { userIdList });
    return resultList.flatMap(({ result, userInfo }) => (result?.success && userInfo) || []);
  }

  async reqUserInfo(userId: Long): Promise<UserInfo | undefined> {
    await this.mustBeLogin();
    return (await this.reqUserList([userId]))[0];
  }

  getSenderInfoFromCache(userId: UserId) {
    return this.chatData?.getUserInfo(userId);
  }

  /** A mere profile when the server had to be asked. */
  async getSenderInfo(userId: UserId): Promise<SenderInfo | UserInfo | undefined> {
    return this.getSenderInfoFromCache(userId) ?? this.reqUserInfo(toLong(userId));
  }

  recordSenderInfo(userInfo: UserInfo) {
    const { userId } = userInfo;
    const senderInfo = { userId, userInfo, serverUserInfo: { userId, userTitle: "" } };
    this.chatData?.recordSenderInfo({ senderInfo });
  }

  isSelf(userId?: UserId | null) {
    return Boolean(userId) && String(userId) === String(this.userId);
  }

  getSystemUid() {
    return SYSTEM_USER;
  }

  isSystemUid(userId: UserId) {
    return Number(userId) === SYSTEM_USER;
  }
}
