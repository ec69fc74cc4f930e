import "./chat_events";
import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { emChatChannel } from "#scripts/commons/chat/im_models";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { gamePlayer } from "#scripts/game_data/late_managers";
import { SystemLock } from "#scripts/game_data/systemLock";
import { SystemTargetType } from "#scripts/global/facts/const2";
import { GameEventType } from "#scripts/global/facts/game_event";
import { GF } from "#scripts/global/facts/global_functions";
import { ask } from "#scripts/protocol/ask";
import type { ChatMessage } from "#scripts/protocol/chat_codec";
import { chatGameType, MessageType } from "#scripts/protocol/chat_codes";
import { ChatSessions } from "./chat_sessions";
import type { IMResponse } from "./im/im_response";

export { chatGameType } from "#scripts/protocol/chat_codes";
export { chatMsgKey, chatShowFightType } from "./chat_store";

/** Row of `GlobalConfigData`: who has paid so much may speak at once. */
const OPENING_PAYMENT = 12064;

const { None, World, Guild, Siege, Private, Activity } = emChatChannel;

type Sending = Promise<ChatMessage<"SendMessageRet">>;

export interface HelpCalled {
  success?(answer: ChatMessage<"SendMessageRet">): void;
  fail?(error: IMResponse): void;
}

/** The game's chat, with all that the player sends, and what the game sends for him. */
export class GameDataChatClass extends ChatSessions {
  /** By channel, in whole seconds of the server's clock. */
  readonly lsatSendTime = new Map<emChatChannel, number>();

  override init() {
    super.init();
    Notifier.listen(GameEventType.RECHARGE_SUCCESS, this.onPurchase, this);
    Notifier.listen(GameEventType.SHARE_TO_CHANNEL, this.onShare, this);
  }

  // What a screen asks before it sends

  canSpeakChannel(channel: emChatChannel) {
    if (channel === Guild) return this.isJoinGuild();
    if (channel === World || channel === Activity) return this.getSystemUnlock();
    return channel !== Siege || this.getChannelId(Siege) !== "";
  }

  /** Seconds still to wait. */
  getTimeLimit(channel: emChatChannel) {
    const pause = this.getChannelCD(channel);
    const passed = ServerTime.getServerTime() - (this.lsatSendTime.get(channel) ?? 0);
    return passed > pause ? 0 : pause - passed + 1;
  }

  getChannelCD(_channel: emChatChannel) {
    return SystemInfo.chatTimeLimit;
  }

  /** How many messages are left for today. */
  getCountLimit(channel: emChatChannel) {
    if (SystemInfo.chatNotLimit || channel === Private || channel === Siege) return 1;
    const { serverRemaining = 0, guildRemaining = 0 } = gamePlayer().UgcManager ?? {};
    if (channel === Guild) return guildRemaining;
    return [None, World, Activity].includes(channel) ? serverRemaining : 0;
  }

  /** Whether the player may not speak yet. He has been told how to change that. */
  checkChargeLock() {
    const paid = gamePlayer().PayStatsManager?.TotalPayCNY ?? 0;
    const isOpen =
      paid >= ConfigLoad.GlobalConfigData.getInt(OPENING_PAYMENT) ||
      SystemLock.isUnlock(SystemTargetType.CHAT_SPEAK);
    if (!isOpen) GF.showTip(SystemLock.getDesc(SystemTargetType.CHAT_SPEAK));
    return !isOpen;
  }

  // Sending

  /** Whether it was accepted. Why not, the player has been told. */
  async sendChatMsg(
    channel: emChatChannel,
    content: string,
    receiver = 0,
    type = MessageType.Text,
    gameType = chatGameType.text,
  ): Promise<boolean> {
    this.startPause(channel);
    if (channel === World) return this.sendMessageToWorld(content, type, gameType);
    if (channel === Guild) return this.sendMessageToAlliance(content, type, gameType);
    if (channel === Private) return this.sendMessageToPrivate(receiver, content, type, gameType);
    if (channel === Siege) return this.sendMessageToDisposableChannel(content, type, gameType);
    return channel === Activity && this.sendChatMessageToActivity(content, type, gameType);
  }

  sendMessageToWorld(content: string, type: MessageType, gameType: chatGameType) {
    return this.finish(this.reqSendChatMsgToWorld(content, type, gameType), World);
  }

  sendMessageToAlliance(content: string, type: MessageType, gameType: chatGameType) {
    return this.finish(this.reqSendChatMsgToAlliance(content, type, gameType), Guild);
  }

  async sendMessageToPrivate(receiver: number, content: string, type: MessageType, gameType: chatGameType) {
    const isSent = await this.finish(this.reqSendChatMsgToPrivate(receiver, content, type, gameType));
    // From now on the server knows the conversation.
    if (isSent) this.deletePrivateLocalSession(receiver);
    return isSent;
  }

  sendMessageToDisposableChannel(content: string, type: MessageType, gameType: chatGameType) {
    const channelId = this.getChannelId(Siege);
    return this.finish(this.reqSendChatMsgToDisposableChannel(channelId, content, type, gameType));
  }

  sendChatMessageToActivity(content: string, type: MessageType, gameType: chatGameType) {
    return this.performSendMsgToLongTermActivity(content, type, gameType).then(
      ({ result }) => this.count(Boolean(result?.success), World),
      () => false,
    );
  }

  async performSendMsgToLongTermActivity(content: string, type: MessageType, gameType: chatGameType) {
    try {
      return await this.reqSendChatMsgToLongTermActivity(content, type, gameType);
    } catch (error) {
      this.checkErrCode(error as IMResponse);
      throw error;
    }
  }

  reqChatCount(ChannelType: emChatChannel, Count = 1) {
    void ask("ConsumeChat", { ChannelType, Count });
  }

  private startPause(channel: emChatChannel) {
    this.lsatSendTime.set(channel, ServerTime.getServerTime());
  }

  private async finish(sending: Sending, counted?: emChatChannel) {
    try {
      return this.count(Boolean((await sending).result?.success), counted);
    } catch (error) {
      this.checkErrCode(error as IMResponse);
      return false;
    }
  }

  private count(isAccepted: boolean, channel?: emChatChannel) {
    if (isAccepted && channel) this.reqChatCount(channel);
    return isAccepted;
  }

  // What the game sends

  private onPurchase({ ProductId }: { ProductId?: string }) {
    if (this._init && ProductId && this.getChatProductCfg(ProductId)) this.sendBuyProductMsg(ProductId);
  }

  sendBuyProductMsg(productId: string) {
    const content = JSON.stringify({ productId });
    this.reqSendChatMsgToWorld(content, MessageType.GameDefine, chatGameType.charge).catch((error) =>
      Log.d(this._TAG, "nobody heard of the purchase:", error),
    );
  }

  private onShare({ shareItemId, shareChannelType }: { shareItemId: string; shareChannelType: number }) {
    if (this._init && shareItemId && shareChannelType && this.getChatShareCfg(shareItemId))
      this.sendShareMsg(shareItemId, shareChannelType);
  }

  sendShareMsg(shareItemId: string, channel: emChatChannel) {
    const message = [
      JSON.stringify({ shareItemId, shareChannelType: channel }),
      MessageType.Text,
      chatGameType.share,
    ] as const;
    const follow = (sending: Sending, isTold = false) =>
      sending.then(
        () => {
          GF.showTip("i18n_12694");
          Notifier.trigger(GameEventType.SHARE_COOL_DOWN);
        },
        (error: IMResponse) => isTold || this.checkErrCode(error),
      );
    if (channel === World) return void follow(this.reqSendChatMsgToWorld(...message));
    if (channel === Guild) return void follow(this.reqSendChatMsgToAlliance(...message));
    if (channel === Activity) return void follow(this.performSendMsgToLongTermActivity(...message), true);
    if (channel !== Private) return;
    const { friendsList } = bus.FriendsMgr;
    if (friendsList.length === 0) return GF.showTip("i18n_12202");
    for (const user of friendsList) {
      this.addLocalPrivateSession({ key: "private", user });
      void follow(this.reqSendChatMsgToPrivate(user.playerId, ...message));
    }
  }

  /** Asks everybody for help at the barbecue. */
  sendToWorldBBQSOS({ success, fail }: HelpCalled) {
    this.startPause(World);
    this.reqSendChatMsgToWorld(...this.callForHelp()).then(success, fail ?? (() => {}));
  }

  sendToGuildBBQSOS({ success, fail }: HelpCalled) {
    this.startPause(Guild);
    this.reqSendChatMsgToAlliance(...this.callForHelp()).then(
      (answer) => {
        this.reqChatCount(Guild);
        success?.(answer);
      },
      (error: IMResponse) => {
        this.checkErrCode(error);
        fail?.(error);
      },
    );
  }

  private callForHelp() {
    const content = `【${I18N.getCfgString("i18n_13176")}】`;
    const message = JSON.stringify({ playerUid: UserInfo.playerId, content });
    return [message, MessageType.Text, chatGameType.bbqsos] as const;
  }
}

export const ChatMgr = new GameDataChatClass();

bus.setModule("ChatMgr", ChatMgr);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    ChatMgr: GameDataChatClass;
  }
}
