import { clock } from "#engine/clock";
import type { ChatFields } from "#scripts/protocol/chat_codec";
import { CommonOpCode, emChatChannelType, findPrivatePartner } from "#scripts/protocol/chat_codes";
import type { ChatClient } from "./chat_client";
import { type ChatHandlers, ChatRequestError, createSuccess } from "./chat_handler";
import type { ChatService } from "./chat_service";
import type { Message } from "./chat_store";
import { countMessage, hasMessageLeft } from "./daily_messages";
import { checkContent, checkMayChat, checkMessageRate, isFlooding, limitLineBreaks } from "./limits";
import { createSenderInfo } from "./profiles";

const { PrivateChat, GroupChat } = emChatChannelType;

/** Maximum number of messages in a response. */
const MAX_MESSAGES = 100;
/**
 * Maximum number of IDs that are read from a request. A client with many conversations requests the latest
 * messages of all in one go, which may be more than a response holds.
 */
const MAX_REQUESTED_IDS = 3000;
/** Maximum number of missed messages that are pushed to a returning player. All others are in the history. */
const MAX_MISSED_MESSAGES = 500;

const toMessageInfo = ({
  id,
  time,
  sentAt,
  sender,
  ...common
}: Readonly<Message>): ChatFields<"MessageInfo"> => ({
  commonPart: { ...common, sendLocalTime: sentAt, senderUserId: sender },
  serverPart: { messageId: id, serverTime: time },
});

/** Sends a message to all connected players who may read it. */
export function broadcast(chat: ChatService, message: Message) {
  const { channelId, channelType, sender } = message;
  const push = { messageInfo: toMessageInfo(message), senderInfo: createSenderInfo(chat, sender) };
  for (const listener of chat.getClients()) {
    const needsNoSubscription = channelType === PrivateChat || channelType === GroupChat;
    // A player who has left the guild gets no more messages, though their client may still be subscribed.
    const isSubscribed =
      listener.getChannelType(channelId) === channelType &&
      (needsNoSubscription || listener.joinedChannels.has(channelId));
    if (listener.id === sender || !isSubscribed || !listener.canSee(channelId, message)) continue;
    listener.send(message, push);
  }
}

/** Sends a player the private messages that they missed while they were away. */
export function pushMissedMessages(chat: ChatService, client: ChatClient) {
  const { member, id, talks } = client;
  const missed = talks
    .flatMap((channelId) =>
      chat.store
        .getHeads(channelId)
        .filter((head) => head.id > member.heard && head.sender !== id && client.canSee(channelId, head))
        .map((head) => ({ id: head.id, channelId })),
    )
    .sort((a, b) => b.id - a.id);
  const pushed = selectLatestMessages(missed, MAX_MISSED_MESSAGES).sort((a, b) => a.id - b.id);
  for (const message of pushed.flatMap((head) => chat.store.getMessage(head.id) ?? []))
    client.send(message, {
      messageInfo: toMessageInfo(message),
      senderInfo: createSenderInfo(chat, message.sender),
    });
}

/**
 * Returns up to `limit` messages, taking the latest of each channel first, so that no conversation is left
 * out. `messages` has the latest first.
 */
function selectLatestMessages<Head extends Pick<Message, "channelId">>(
  messages: readonly Head[],
  limit: number,
) {
  const counts = new Map<string, number>();
  const indexed = messages.map((message) => {
    const index = counts.get(message.channelId) ?? 0;
    counts.set(message.channelId, index + 1);
    return { message, index };
  });
  const first = indexed.sort((one, other) => one.index - other.index).slice(0, limit);
  return first.map(({ message }) => message);
}

/** Whether the receiver has blocked the speaker. */
function isBlocked({ id }: ChatClient, receiver: number, chat: ChatService) {
  if (!chat.findPerson(receiver)) throw new ChatRequestError(CommonOpCode.PrivateChannelFail);
  return chat.store.getMember(receiver).blocked.includes(id);
}

export const handlers: ChatHandlers = {
  SendMessageReq(client, { commonPart }, chat) {
    const { store, players } = chat;
    const { record } = client.player;
    const { channelId = "", type = 0, gameType = 0 } = commonPart ?? {};
    const content = limitLineBreaks(commonPart?.content ?? "", client.id);
    const channelType = client.getChannelType(channelId);
    if (channelType === undefined) throw new ChatRequestError(CommonOpCode.NotInChannel);
    const receiverId = String(findPrivatePartner(client.appId, channelId, client.id) ?? "");
    const draft = {
      time: clock.now(),
      sender: client.id,
      sentAt: Number(commonPart?.sendLocalTime),
      channelType,
      channelId,
      content,
      type,
      gameType,
      receiverId,
      serverId: String(record.ServerId),
    };
    const createResponse = ({ id, time, isKeptBack }: Readonly<Message>) => ({
      result: createSuccess(isKeptBack ? CommonOpCode.BlockedByOther : CommonOpCode.SendMsgSuccess),
      messageId: id,
      serverTime: time,
    });
    // If the client sends a message again because the connection was lost before the response, return the
    // stored one.
    const sentMessage = store
      .getHeads(channelId)
      .filter(({ sender, sentAt }) => sender === client.id && sentAt === draft.sentAt)
      .map(({ id }) => store.getMessage(id))
      .find((message) => message?.content === content);
    if (sentMessage) return createResponse(sentMessage);

    checkMayChat(record);
    checkContent(draft, record);
    if (!hasMessageLeft(record, channelType, gameType))
      throw new ChatRequestError(CommonOpCode.NoChatRemaining);
    checkMessageRate(client, draft, store);
    const isPrivate = channelType === PrivateChat;
    const isKeptBack = isPrivate && isBlocked(client, Number(receiverId), chat);
    const isLoud = isFlooding(client, draft, store);
    const message = store.add({ ...draft, ...(isKeptBack && { isKeptBack }), ...(isLoud && { isLoud }) });
    if (isPrivate) store.addTalk(message);
    broadcast(chat, message);
    players.markActive(client.player);
    countMessage(record, channelType, gameType);
    chat.onMessage(message);
    return createResponse(message);
  },

  HistoryMsgIdReq(client, { channelMsgIdMap }, { store }) {
    const channelMsgList = Object.keys(channelMsgIdMap).map((channelId) => {
      const messages = client.getChannelType(channelId) === undefined ? [] : store.getHeads(channelId);
      const visible = messages.filter((message) => client.canSee(channelId, message));
      return { channelId, messageIds: visible.map(({ id }) => id) };
    });
    return { channelMsgList };
  },

  HistoryMsgReq(client, { msgIdList }, chat) {
    const latest = [...new Set(msgIdList.map(Number))]
      .sort((one, other) => other - one)
      .slice(0, MAX_REQUESTED_IDS);
    const requested = latest.flatMap((id) => chat.store.getMessage(id) ?? []);
    const messages = selectLatestMessages(
      requested.filter(
        (message) =>
          client.getChannelType(message.channelId) !== undefined && client.canSee(message.channelId, message),
      ),
      MAX_MESSAGES,
    );
    const senders = new Map(
      [...new Set(messages.map(({ sender }) => sender))].map((id) => [id, createSenderInfo(chat, id)]),
    );
    const messageList = messages.map((message) => ({
      messageInfo: toMessageInfo(message),
      senderInfo: senders.get(message.sender),
    }));
    return { messageList };
  },
};
