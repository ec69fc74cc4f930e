import type { ChatDraft, ChatMessage } from "#scripts/protocol/chat_codec";
import { emChatChannelType } from "#scripts/protocol/chat_codes";

/** The chat as the game's tabs divide it. */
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

/** Why the messages of a channel are others than before. */
export enum emMessageChangePath {
  None = 0,
  Init_History = 1,
  Refresh_History = 2,
  Send = 3,
  Push = 4,
}

/** Where something was seen that is reported, when it was no message of a channel. */
export const REPORT_SOURCE_AVATAR = -99;
export const REPORT_SOURCE_NICKNAME = -100;

export type ChannelData = ChatMessage<"ChannelData">;
export type ChannelBase = ChatDraft<"CommonChannel">;
export type CommonResult = ChatMessage<"CommonResult">;
export type MessageInfo = ChatMessage<"MessageInfo">;
export type SenderInfo = ChatMessage<"SenderInfo">;
export type UserInfo = ChatMessage<"UserInfo">;

/** A message with who wrote it. */
export interface ChatItem {
  messageInfo: MessageInfo;
  senderInfo: SenderInfo | null;
}

/** Hears of every change. `item` and `sender` are there for single messages, `result` for answers. */
export type MessageListener = (
  channelType: number,
  channelId: string,
  path: emMessageChangePath,
  /** All that is held of the channel, oldest first. */
  list: ChatItem[],
  item?: ChatItem,
  sender?: SenderInfo | null,
  result?: CommonResult | null,
) => void;

const channelOfType: Partial<Record<number, emChatChannel>> = {
  [emChatChannelType.WorldChat]: emChatChannel.World,
  [emChatChannelType.AllianceChat]: emChatChannel.Guild,
  [emChatChannelType.PrivateChat]: emChatChannel.Private,
  [emChatChannelType.GroupChat]: emChatChannel.Group,
  [emChatChannelType.CustomChat]: emChatChannel.Activity,
  [emChatChannelType.CustomDisposableChat]: emChatChannel.Siege,
};

export const cvtChannelTypeToChannel = (type: number) => channelOfType[type] ?? emChatChannel.None;

/** Such channels come and go, each player has others. */
export const isDynamicChannel = (type: number) =>
  type === emChatChannelType.PrivateChat || type === emChatChannelType.GroupChat;

/** When it was written, in milliseconds of the server's clock as soon as that has seen it. */
export const timeOf = ({ serverPart, commonPart }: MessageInfo) =>
  Number(serverPart?.serverTime ?? 0) || Number(commonPart?.sendLocalTime ?? 0);
