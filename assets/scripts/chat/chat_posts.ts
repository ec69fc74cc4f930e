import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { I18N } from "#scripts/client_core/texts/i18n";
import { emChatChannel } from "#scripts/commons/chat/im_models";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { ChatMessage } from "#scripts/protocol/chat_codec";
import { chatGameType, MessageType } from "#scripts/protocol/chat_codes";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import { checkErrCode } from "./chat_errors";
import type { ChatLimits } from "./chat_limits";
import { ChatLog } from "./chat_log";
import type { ChatSender, Sending } from "./chat_sender";
import type { ChatSessions } from "./chat_sessions";
import type { IMResponse } from "./im/im_response";
import type { IMSdk } from "./im/im_sdk";

const { World, Guild, Private, Activity } = emChatChannel;

export interface HelpCallbacks {
  success?(response: ChatMessage<"SendMessageRet">): void;
  fail?(error: IMResponse): void;
}

/** Messages that the game sends for the player: purchases, shares and calls for help. */
export class ChatPosts {
  constructor(
    private readonly sdk: IMSdk,
    private readonly limits: ChatLimits,
    private readonly sender: ChatSender,
    private readonly sessions: ChatSessions,
  ) {}

  sendBuyProductMsg(productId: string) {
    this.sdk
      .reqSendChatMsgToWorld(JSON.stringify({ productId }), MessageType.GameDefine, chatGameType.charge)
      .catch((error) => ChatLog.log("announcing the purchase failed:", error));
  }

  /**
   * Shares something in a channel, such as the player's farm. Further taps are ignored until the message was
   * sent.
   */
  sendShareMsg(shareItemId: string, channel: emChatChannel) {
    return runExclusively(this, () => Promise.all(this.sendShare(shareItemId, channel)));
  }

  private sendShare(shareItemId: string, channel: emChatChannel): Promise<unknown>[] {
    const message = [
      JSON.stringify({ shareItemId, shareChannelType: channel }),
      MessageType.Text,
      chatGameType.share,
    ] as const;
    const showResult = (sending: Sending, isErrorShown = false) =>
      sending.then(
        () => {
          GF.showTip("i18n_12694");
          Notifier.trigger(GameEventType.SHARE_COOL_DOWN);
        },
        (error: IMResponse) => isErrorShown || checkErrCode(error),
      );
    if (channel === World) return [showResult(this.sdk.reqSendChatMsgToWorld(...message))];
    if (channel === Guild) return [showResult(this.sdk.reqSendChatMsgToAlliance(...message))];
    if (channel === Activity)
      return [showResult(this.sender.performSendMsgToLongTermActivity(...message), true)];
    if (channel !== Private) return [];
    const { friendsList } = bus.FriendsMgr;
    if (friendsList.length === 0) GF.showTip("i18n_12202");
    return friendsList.map((user) => {
      this.sessions.addLocalPrivateSession({ key: "private", user });
      return showResult(this.sdk.reqSendChatMsgToPrivate(user.playerId, ...message));
    });
  }

  /** Asks the players in the world channel for help at the player's barbecue. */
  sendToWorldBBQSOS({ success, fail }: HelpCallbacks) {
    this.limits.startCooldown(World);
    this.sdk.reqSendChatMsgToWorld(...this.createCallForHelp()).then(success, fail ?? (() => {}));
  }

  sendToGuildBBQSOS({ success, fail }: HelpCallbacks) {
    this.limits.startCooldown(Guild);
    this.sdk.reqSendChatMsgToAlliance(...this.createCallForHelp()).then(
      (response) => {
        this.sender.reqChatCount(Guild);
        success?.(response);
      },
      (error: IMResponse) => {
        checkErrCode(error);
        fail?.(error);
      },
    );
  }

  private createCallForHelp() {
    const content = `【${I18N.getCfgString("i18n_13176")}】`;
    const message = JSON.stringify({ playerUid: UserInfo.playerId, content });
    return [message, MessageType.Text, chatGameType.bbqsos] as const;
  }
}
