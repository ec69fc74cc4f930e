import { emChatChannel } from "#scripts/commons/chat/im_models";
import type { ChatMessage } from "#scripts/protocol/chat_codec";
import { chatGameType, MessageType } from "#scripts/protocol/chat_codes";
import { sendRequest } from "#scripts/protocol/send_request";
import { checkErrCode } from "./chat_errors";
import type { ChatLimits } from "./chat_limits";
import type { ChatSessions } from "./chat_sessions";
import type { ChatTabs } from "./chat_tabs";
import type { IMResponse } from "./im/im_response";
import type { IMSdk } from "./im/im_sdk";

const { World, Guild, Siege, Private, Activity } = emChatChannel;

export type Sending = Promise<ChatMessage<"SendMessageRet">>;

/** Sends the player's messages. */
export class ChatSender {
  constructor(
    private readonly sdk: IMSdk,
    private readonly tabs: ChatTabs,
    private readonly limits: ChatLimits,
    private readonly sessions: ChatSessions,
  ) {}

  /** Resolves to whether the message was accepted. If not, the player has seen why. */
  async sendChatMsg(
    channel: emChatChannel,
    content: string,
    receiver = 0,
    type = MessageType.Text,
    gameType = chatGameType.text,
  ): Promise<boolean> {
    this.limits.startCooldown(channel);
    if (channel === World) return this.sendMessageToWorld(content, type, gameType);
    if (channel === Guild) return this.sendMessageToAlliance(content, type, gameType);
    if (channel === Private) return this.sendMessageToPrivate(receiver, content, type, gameType);
    if (channel === Siege) return this.sendMessageToDisposableChannel(content, type, gameType);
    return channel === Activity && this.sendChatMessageToActivity(content, type, gameType);
  }

  sendMessageToWorld(content: string, type: MessageType, gameType: chatGameType) {
    return this.handleResponse(this.sdk.reqSendChatMsgToWorld(content, type, gameType), World);
  }

  sendMessageToAlliance(content: string, type: MessageType, gameType: chatGameType) {
    return this.handleResponse(this.sdk.reqSendChatMsgToAlliance(content, type, gameType), Guild);
  }

  async sendMessageToPrivate(receiver: number, content: string, type: MessageType, gameType: chatGameType) {
    const isSent = await this.handleResponse(
      this.sdk.reqSendChatMsgToPrivate(receiver, content, type, gameType),
    );
    // Delete the conversation that is stored on this device, because the server has it now.
    if (isSent) this.sessions.deletePrivateLocalSession(receiver);
    return isSent;
  }

  sendMessageToDisposableChannel(content: string, type: MessageType, gameType: chatGameType) {
    const channelId = this.tabs.getChannelId(Siege);
    return this.handleResponse(
      this.sdk.reqSendChatMsgToDisposableChannel(channelId, content, type, gameType),
    );
  }

  sendChatMessageToActivity(content: string, type: MessageType, gameType: chatGameType) {
    return this.performSendMsgToLongTermActivity(content, type, gameType).then(
      // Count the message for the world channel, because both channels share a daily limit.
      ({ result }) => this.countMessage(Boolean(result?.success), World),
      () => false,
    );
  }

  async performSendMsgToLongTermActivity(content: string, type: MessageType, gameType: chatGameType) {
    try {
      return await this.sdk.reqSendChatMsgToLongTermActivity(content, type, gameType);
    } catch (error) {
      checkErrCode(error as IMResponse);
      throw error;
    }
  }

  reqChatCount(ChannelType: emChatChannel, Count = 1) {
    void sendRequest("ConsumeChat", { ChannelType, Count });
  }

  private async handleResponse(sending: Sending, counted?: emChatChannel) {
    try {
      return this.countMessage(Boolean((await sending).result?.success), counted);
    } catch (error) {
      checkErrCode(error as IMResponse);
      return false;
    }
  }

  private countMessage(isAccepted: boolean, channel?: emChatChannel) {
    if (isAccepted && channel) this.reqChatCount(channel);
    return isAccepted;
  }
}
