import { clock } from "#engine/clock";
import type { ChatFields } from "#scripts/protocol/chat_codec";
import { CommonOpCode, emChatChannelType, findPrivatePartner } from "#scripts/protocol/chat_codes";
import type { ChatClient } from "./chat_client";
import { type ChatHandlers, ChatRequestError, success } from "./chat_handler";
import type { ChatService } from "./chat_service";
import type { Message } from "./chat_store";
import { countMessage, hasMessageLeft } from "./daily_messages";
import { checkContent, checkMayChat, checkMessageRate, isFlooding, limitLineBreaks } from "./limits";
import { senderOf } from "./profiles";

const { PrivateChat, GroupChat } = emChatChannelType;

/** Maximum number of messages in a response. */
const MAX_MESSAGES = 100;
/**
 * Maximum number of IDs that are read from a request. A client with many conversations requests more messages
 * than a response holds, but never all of them.
 */
const MAX_REQUESTED_IDS = 3000;
/** Maximum number of missed messages that are pushed to a returning player. All others are in the history. */
const MAX_MISSED_MESSAGES = 500;

const infoOf = ({ id, time, sentAt, sender, ...common }: Readonly<Message>): ChatFields<"MessageInfo"> => ({
  commonPart: { ...common, sendLocalTime: sentAt, senderUserId: sender },
  serverPart: { messageId: id, serverTime: time },
});

/** Sends a message to all connected players who may read it. */
export function broadcast(chat: ChatService, message: Message) {
  const { channelId, channelType, sender } = message;
  const push = { messageInfo: infoOf(message), senderInfo: senderOf(chat, sender) };
  for (const listener of chat.speakers()) {
    const isOwn = channelType === PrivateChat || channelType === GroupChat;
    // A player who has left the guild gets no more messages, though their client may still be subscribed.
    const isSubscribed =
      listener.typeOf(channelId) === channelType && (isOwn || listener.joined.has(channelId));
    if (listener.id === sender || !isSubscribed || !listener.maySee(channelId, message)) continue;
    listener.send(message, push);
  }
}

/** Sends a player the private messages that they missed while they were away. */
export function pushMissedMessages(chat: ChatService, speaker: ChatClient) {
  const { member, id, talks } = speaker;
  const missed = talks
    .flatMap((channelId) =>
      chat.store
        .headsIn(channelId)
        .filter((head) => head.id > member.heard && head.sender !== id && speaker.maySee(channelId, head))
        .map((head) => ({ id: head.id, channelId })),
    )
    .sort((a, b) => b.id - a.id);
  const pushed = lastPerChannel(missed, MAX_MISSED_MESSAGES).sort((a, b) => a.id - b.id);
  for (const message of pushed.flatMap((head) => chat.store.message(head.id) ?? []))
    speaker.send(message, { messageInfo: infoOf(message), senderInfo: senderOf(chat, message.sender) });
}

/**
 * Returns up to `limit` messages, taking the latest of each channel first, so that no conversation is left
 * out. `messages` has the latest first.
 */
function lastPerChannel<Head extends Pick<Message, "channelId">>(messages: readonly Head[], limit: number) {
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
  if (!chat.find(receiver)) throw new ChatRequestError(CommonOpCode.PrivateChannelFail);
  return chat.store.member(receiver).blocked.includes(id);
}

export const handlers: ChatHandlers = {
  SendMessageReq(speaker, { commonPart }, chat) {
    const { store, players } = chat;
    const { record } = speaker.player;
    const { channelId = "", type = 0, gameType = 0 } = commonPart ?? {};
    const content = limitLineBreaks(commonPart?.content ?? "", speaker.id);
    const channelType = speaker.typeOf(channelId);
    if (channelType === undefined) throw new ChatRequestError(CommonOpCode.NotInChannel);
    const receiverId = String(findPrivatePartner(speaker.appId, channelId, speaker.id) ?? "");
    const draft = {
      time: clock.now(),
      sender: speaker.id,
      sentAt: Number(commonPart?.sendLocalTime),
      channelType,
      channelId,
      content,
      type,
      gameType,
      receiverId,
      serverId: String(record.ServerId),
    };
    const responseFor = ({ id, time, isKeptBack }: Readonly<Message>) => ({
      result: success(isKeptBack ? CommonOpCode.BlockedByOther : CommonOpCode.SendMsgSuccess),
      messageId: id,
      serverTime: time,
    });
    // If the client sends a message again because the connection was lost before the response, return the
    // stored one.
    const alreadySent = store
      .headsIn(channelId)
      .filter(({ sender, sentAt }) => sender === speaker.id && sentAt === draft.sentAt)
      .map(({ id }) => store.message(id))
      .find((message) => message?.content === content);
    if (alreadySent) return responseFor(alreadySent);

    checkMayChat(record);
    checkContent(draft, record);
    if (!hasMessageLeft(record, channelType, gameType))
      throw new ChatRequestError(CommonOpCode.NoChatRemaining);
    checkMessageRate(speaker, draft, store);
    const isPrivate = channelType === PrivateChat;
    const isKeptBack = isPrivate && isBlocked(speaker, Number(receiverId), chat);
    const isLoud = isFlooding(speaker, draft, store);
    const message = store.add({ ...draft, ...(isKeptBack && { isKeptBack }), ...(isLoud && { isLoud }) });
    if (isPrivate) store.addTalk(message);
    broadcast(chat, message);
    players.markActive(speaker.player);
    countMessage(record, channelType, gameType);
    chat.onMessage(message);
    return responseFor(message);
  },

  HistoryMsgIdReq(speaker, { channelMsgIdMap }, { store }) {
    const channelMsgList = Object.keys(channelMsgIdMap).map((channelId) => {
      const messages = speaker.typeOf(channelId) === undefined ? [] : store.headsIn(channelId);
      const visible = messages.filter((message) => speaker.maySee(channelId, message));
      return { channelId, messageIds: visible.map(({ id }) => id) };
    });
    return { channelMsgList };
  },

  HistoryMsgReq(speaker, { msgIdList }, chat) {
    const latest = [...new Set(msgIdList.map(Number))]
      .sort((one, other) => other - one)
      .slice(0, MAX_REQUESTED_IDS);
    const requested = latest.flatMap((id) => chat.store.message(id) ?? []);
    const messages = lastPerChannel(
      requested.filter(
        (message) =>
          speaker.typeOf(message.channelId) !== undefined && speaker.maySee(message.channelId, message),
      ),
      MAX_MESSAGES,
    );
    const senders = new Map(
      [...new Set(messages.map(({ sender }) => sender))].map((id) => [id, senderOf(chat, id)]),
    );
    const messageList = messages.map((message) => ({
      messageInfo: infoOf(message),
      senderInfo: senders.get(message.sender),
    }));
    return { messageList };
  },
};
