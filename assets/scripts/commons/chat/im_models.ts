import type { ChatFields, ChatMessage } from "#scripts/protocol/chat_codec";
import { emChatChannelType } from "#scripts/protocol/chat_codes";

/** Chat channels, as the game's screens number them. The server's numbers are in `emChatChannelType`. */
export enum emChatChannel {
  None = 0,
  World = 1,
  Guild = 2,
  Arena = 3,
  Siege = 4,
  Private = 5,
  Group = 6,
  Activity = 7,
}

/** Reason for a change in a channel's messages. */
export enum emMessageChangePath {
  None = 0,
  Init_History = 1,
  Refresh_History = 2,
  Send = 3,
  Push = 4,
}

/** Source of a complaint about a player's avatar, in place of a channel type. */
export const REPORT_SOURCE_AVATAR = -99;
/** Source of a complaint about a player's nickname, in place of a channel type. */
export const REPORT_SOURCE_NICKNAME = -100;

export type ChannelData = ChatMessage<"ChannelData">;
export type ChannelBase = ChatFields<"CommonChannel">;
export type CommonResult = ChatMessage<"CommonResult">;
export type MessageInfo = ChatMessage<"MessageInfo">;
export type SenderInfo = ChatMessage<"SenderInfo">;
export type UserInfo = ChatMessage<"UserInfo">;

export interface ChatItem {
  messageInfo: MessageInfo;
  senderInfo: SenderInfo | null;
}

/**
 * Called when a channel's messages change. `item` and `sender` are set for single messages, `result` for
 * responses.
 */
export type MessageListener = (
  channelType: number,
  channelId: string,
  path: emMessageChangePath,
  /** All stored messages of the channel, oldest first. */
  messages: ChatItem[],
  item?: ChatItem,
  sender?: SenderInfo | null,
  result?: CommonResult | null,
) => void;

const channelByType: Partial<Record<number, emChatChannel>> = {
  [emChatChannelType.WorldChat]: emChatChannel.World,
  [emChatChannelType.AllianceChat]: emChatChannel.Guild,
  [emChatChannelType.PrivateChat]: emChatChannel.Private,
  [emChatChannelType.GroupChat]: emChatChannel.Group,
  [emChatChannelType.CustomChat]: emChatChannel.Activity,
  [emChatChannelType.CustomDisposableChat]: emChatChannel.Siege,
};

export const cvtChannelTypeToChannel = (type: number) => channelByType[type] ?? emChatChannel.None;

/** Whether a player can be in several channels of this type at the same time. */
export const isDynamicChannel = (type: number) =>
  type === emChatChannelType.PrivateChat || type === emChatChannelType.GroupChat;

/**
 * When the message was written, in milliseconds: server time, or local time until the server has received it.
 */
export const getMessageTime = ({ serverPart, commonPart }: MessageInfo) =>
  Number(serverPart?.serverTime ?? 0) || Number(commonPart?.sendLocalTime ?? 0);
