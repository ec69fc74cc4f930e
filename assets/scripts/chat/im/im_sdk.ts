import { delegateToParts, type Methods } from "#scripts/client_core/modules/parts";
import type { ChannelBase, SenderInfo } from "#scripts/commons/chat/im_models";
import type { ChatMessage } from "#scripts/protocol/chat_codec";
import { emChatChannelType } from "#scripts/protocol/chat_codes";
import { IMChannels } from "./im_channels";
import { IMFriends } from "./im_friends";
import { IMGroups } from "./im_groups";
import { IMHistory } from "./im_history";
import { IMListeners } from "./im_listeners";
import { IMLog } from "./im_log";
import { IMMessages } from "./im_messages";
import { IMPeople } from "./im_people";
import type { IMResponse } from "./im_response";
import { IMSession } from "./im_session";

type PushListener<Name extends "FriendPush" | "FriApply" | "ChannelUpdatePush"> = (
  push: ChatMessage<Name>,
) => void;

/**
 * All operations of the chat server. This class handles what happens without a request: the steps after a
 * login, and pushes. The game's chat overrides its hooks.
 */
export class IMSdk extends IMSession {
  readonly listeners = new IMListeners();
  readonly people = new IMPeople(this);
  readonly friends = new IMFriends(this, this.people);
  readonly channels = new IMChannels(this);
  readonly groups = new IMGroups(this, this.channels);
  readonly history = new IMHistory(this, this.listeners);
  readonly messages = new IMMessages(this, this.channels, this.history, this.listeners);
  private newFriendPush?: PushListener<"FriendPush">;
  private reqAddFriendPush?: PushListener<"FriApply">;
  private onLogin?: () => void;
  private channelUpdatePush?: PushListener<"ChannelUpdatePush">;

  /** Hook: whether to join the event channel. */
  enableActivityChannel() {
    return false;
  }

  addChatSDKListener(
    newFriend: PushListener<"FriendPush">,
    friendRequest: PushListener<"FriApply">,
    login: () => void,
    channelUpdate?: PushListener<"ChannelUpdatePush">,
  ) {
    this.newFriendPush = newFriend;
    this.reqAddFriendPush = friendRequest;
    this.onLogin = login;
    this.channelUpdatePush = channelUpdate;
  }

  removeChatSDKListener() {
    this.newFriendPush = this.reqAddFriendPush = this.onLogin = undefined;
  }

  override UnInit() {
    super.UnInit();
    this.messages.clear();
    this.listeners.clear();
  }

  // Pushes

  onRecvPush({ msgId, data }: IMResponse) {
    const handler = this.pushHandlers[msgId];
    if (handler) handler(data as never);
    else IMLog.log("未处理的push消息：", msgId);
  }

  private readonly pushHandlers: Record<string, (push: never) => void> = {
    LoginResultPush: (push: ChatMessage<"LoginResultPush">) => {
      this.loginData = push;
      this.onLogin?.();
    },
    InitPush: (push: ChatMessage<"InitPush">) => void this.onInitPush(push),
    NewMessagePush: (push: ChatMessage<"NewMessagePush">) => this.messages.onNewMessage(push),
    AnotherLoginPush: ({ uid }: ChatMessage<"AnotherLoginPush">) => {
      if (!this.people.isSelf(uid)) return;
      IMLog.log("the account has logged in on another device");
      this.isMutiLogin = true;
    },
    FriendPush: (push: ChatMessage<"FriendPush">) => this.newFriendPush?.(push),
    FriApply: (push: ChatMessage<"FriApply">) => this.reqAddFriendPush?.(push),
    ChannelUpdatePush: (push: ChatMessage<"ChannelUpdatePush">) => {
      this.channelUpdatePush?.(push);
      void this.groups.ProcessChannelUpdate(push);
    },
    NewMessageListPush: () => IMLog.log("NewMessageListPush"),
    DeleteHistoryPush: () => {},
  };

  // After the login

  /**
   * Loads the chat's data after a login: the configuration, the channels, and their messages. Without the
   * configuration, the rest is only loaded after the next login.
   */
  private async onInitPush({ channelDataList, sendUserMap }: ChatMessage<"InitPush">) {
    this.chatData.setGroupChannel(channelDataList);
    for (const channel of channelDataList) {
      const { channelType = 0, channelId = "" } = channel.channelBase ?? {};
      if (!channel.group?.status) this.channelData.joinChannel(channelType, channelId, channel);
      else
        this.channels
          .reqExitChannel(channelType, channelId)
          .catch((error) => IMLog.log("leaving a channel failed:", error));
    }
    this.chatData.recordSenderInfo(sendUserMap as Record<string, SenderInfo>);
    try {
      await this.reqConfig();
      // Continue after an error, so that a player who was removed from the guild can still use the world
      // channel.
      await this.reqJoinChannelAfterConn().catch((error) => IMLog.log("joining the channels failed:", error));
      await this.history.reqHistoryMsgIdsAfterJoin();
    } catch (error) {
      IMLog.error("loading the chat after the login failed:", error);
    }
  }

  async reqJoinChannelAfterConn(worldId = this.worldChannelId) {
    const channels: ChannelBase[] = [{ channelId: worldId, channelType: emChatChannelType.WorldChat }];
    if (this.channels.isUserInAlliance())
      channels.push({ channelId: this.allianceId, channelType: emChatChannelType.AllianceChat });
    channels.push(...this.chatData.getGroupChannel());
    if (this.enableActivityChannel())
      channels.push({ channelId: this.longTermActivityId, channelType: emChatChannelType.CustomChat });
    return this.channels.reqJoinChannelByData(channels);
  }
}

export interface IMSdk
  extends Methods<IMListeners>,
    Methods<IMPeople>,
    Methods<IMFriends>,
    Methods<IMChannels>,
    Methods<IMGroups>,
    Methods<IMHistory>,
    Methods<IMMessages> {}

delegateToParts(IMSdk, {
  listeners: IMListeners,
  people: IMPeople,
  friends: IMFriends,
  channels: IMChannels,
  groups: IMGroups,
  history: IMHistory,
  messages: IMMessages,
});
