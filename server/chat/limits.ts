import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { CHAT_PAYMENT_ROW } from "#scripts/game_data/rules/unlocks";
import { CommonOpCode, chatGameType, emChatChannelType, MessageType } from "#scripts/protocol/chat_codes";
import { readCallForHelp, readPurchase, readShare } from "#scripts/protocol/chat_contents";
import type { Player } from "#server/game/player";
import { getSetting, tables } from "#server/game/tables";
import { isUnlocked } from "#server/game/unlocks";
import { AddressRateLimit, RateLimit } from "#server/rate_limit";
import type { ChatClient } from "./chat_client";
import { ChatRequestError } from "./chat_handler";
import { type ChatStore, isPublic, type Message } from "./chat_store";

const { WorldChat, AllianceChat, CustomChat, PrivateChat, GroupChat } = emChatChannelType;

const createLimit = (frequency: number) => ({ lordLevel: 1, characterCount: 80, frequency });

/**
 * Limits by channel type, which the clients apply, too. `frequency` is the number of seconds between two
 * messages.
 */
const chatLimit: Partial<Record<number, ReturnType<typeof createLimit>>> = {
  [WorldChat]: createLimit(5),
  [AllianceChat]: createLimit(5),
  [CustomChat]: createLimit(5),
  [PrivateChat]: createLimit(1),
};

/** IDs of players who may write long messages with any characters. Their clients get the same list. */
export const chatNotLimitUid: number[] = [];
const MAX_UNLIMITED_LENGTH = 1000;

const getMaxLength = (player: number, { characterCount }: ReturnType<typeof createLimit>) =>
  chatNotLimitUid.includes(player) ? MAX_UNLIMITED_LENGTH : characterCount;

/** Returns the limits that are sent to the player's client. */
export function createChatConfig(player: number) {
  const playersLimits = Object.entries(chatLimit).map(([channel, rules]) => [
    channel,
    rules && { ...rules, characterCount: getMaxLength(player, rules) },
  ]);
  return JSON.stringify({ globalConfig: { chatLimit: Object.fromEntries(playersLimits) } });
}

/**
 * Number of seconds by which messages may come early, because a slow connection delivers several in one go.
 */
const TOLERANCE_SECONDS = 10;
/**
 * Like `TOLERANCE_SECONDS`, for channels with few readers. There a player may send more messages in a row.
 */
const BURST_SECONDS = 20;
/** Like `TOLERANCE_SECONDS`, for shares, because a player sends their farm to all friends in one go. */
const SHARE_BURST_SECONDS = 50;
/** Maximum length of the game's own messages, by type. Most of them only contain an ID. */
const maxLengthByGameType: Partial<Record<number, number>> = {
  [chatGameType.share]: 100,
  [chatGameType.charge]: 100,
  [chatGameType.bbqsos]: 300,
};
const MAX_GROUP_MESSAGE_LENGTH = 300;

/** A line break, or a backslash and an "n" as typed by a player, which clients also show as a line break. */
const LINE_BREAKS = /\\n|\n/g;
const MAX_LINE_BREAKS = 4;

type Draft = Omit<Message, "id">;

/** Whether a message is genuine, so that players can't fake a purchase or a call for help. */
function isGenuine({ type, gameType, content, sender }: Draft, record: GamePlayer) {
  const notices = Object.values(tables.ChatNoticeConfigData.getAll());
  if (type === MessageType.GameDefine) {
    const product = gameType === chatGameType.charge && readPurchase(content)?.productId;
    const isBought = record.ProductMgr.values().some(({ ProductId }) => ProductId === product);
    return isBought && notices.some(({ productId }) => productId === product);
  }
  if (type !== MessageType.Text) return false;
  if (gameType === chatGameType.text) return true;
  if (gameType === chatGameType.bbqsos)
    return readCallForHelp(content)?.playerUid === sender && isUnlocked(record, "LandVassal");
  const item = gameType === chatGameType.share && readShare(content)?.shareItemId;
  return Boolean(item) && notices.some(({ shareData }) => shareData === item);
}

/** Limits the line breaks, so that no message pushes all others off the screen. */
export function limitLineBreaks(content: string, sender: number) {
  if (chatNotLimitUid.includes(sender)) return content;
  let count = 0;
  return content.replace(LINE_BREAKS, (lineEnd) => (++count > MAX_LINE_BREAKS ? " " : lineEnd));
}

/** Throws for players whom the host has muted, by their IDs in `MUTED`. They may only read. */
function checkNotMuted(id: number) {
  const mutedIds = process.env.MUTED?.split(",").map(Number);
  if (mutedIds?.includes(id)) throw new ChatRequestError(CommonOpCode.Mute);
}

/**
 * Throws for muted players, and for new ones, who may only read unless they have paid enough. A new player's
 * client says so before the player sends anything. Of the codes for which clients have a text, `Mute` fits
 * best.
 */
export function checkMayChat(record: GamePlayer) {
  checkNotMuted(record.PlayerUid);
  const hasPaid = record.PayStatsManager.TotalPayCNY >= getSetting(CHAT_PAYMENT_ROW);
  if (!hasPaid && !isUnlocked(record, "ChatSpeak")) throw new ChatRequestError(CommonOpCode.Mute);
}

export function checkContent(draft: Draft, record: GamePlayer) {
  const { content, gameType, channelType, sender } = draft;
  if (!content.trim()) throw new ChatRequestError(CommonOpCode.ContentEmpty);
  const rules = chatLimit[channelType];
  const maxLength =
    maxLengthByGameType[gameType] ?? (rules ? getMaxLength(sender, rules) : MAX_GROUP_MESSAGE_LENGTH);
  if (content.length > maxLength || !isGenuine(draft, record))
    throw new ChatRequestError(CommonOpCode.CommonInvalidArgs);
}

const rateLimits = new WeakMap<Player, RateLimit>();

/**
 * Returns whether the player may do something of this kind again, and counts it if so. `interval` is the
 * minimum time between two actions, and `tolerance` how much earlier an action may come, both in seconds.
 */
function allowAction(player: Player, kind: string, interval: number, tolerance = 0) {
  const rateLimit = rateLimits.get(player) ?? new RateLimit();
  rateLimits.set(player, rateLimit);
  return rateLimit.take(kind, interval * TIME_ONE_SEC, tolerance * TIME_ONE_SEC);
}

function requireWithinLimit(isAllowed: boolean) {
  if (!isAllowed) throw new ChatRequestError(CommonOpCode.ExceedRateLimit);
}

/*
 * All players behind one network address share the following limits. A school class of forty stays within
 * these limits, however fast it writes, but a script with a hundred guests soon reaches them. After that,
 * each player can still send a message now and then, because others may use the same address. In public
 * channels, this only applies to the players with the most progress.
 */

/** Limit for public messages, including those that players at other addresses don't see. */
const publicLimit = new AddressRateLimit(TIME_ONE_SEC / 8, 100);
/**
 * Limit for public messages that players at other addresses see, too. A school class can say hello, and then
 * send one message every two seconds. The class itself sees all of its messages, and the others can still
 * follow their own conversation.
 */
const publicReachLimit = new AddressRateLimit(2 * TIME_ONE_SEC, 40);
/** Number of players per address to whom `publicReachLimit` doesn't apply: those with the most progress. */
const MIN_SPEAKERS = 3;

/**
 * Limit for messages to friends, groups and other players. A class can show all its farms to all its friends,
 * but a script can't fill the disk.
 */
const privateLimit = new AddressRateLimit(TIME_ONE_SEC / 10, 2000);
/** Seconds after which a player may send another message, even if their address has used up its limit. */
const MESSAGE_SECONDS = 10;

/**
 * Limit for messages and invitations to players who didn't ask for them. A whole class can greet the same
 * player.
 */
const contactLimit = new AddressRateLimit(5 * TIME_ONE_SEC, 100);
/**
 * Seconds after which a player may contact the same stranger again, even if their address has used up its
 * limit.
 */
const CONTACT_SECONDS = 600;

const allowMessage = ({ player, address }: ChatClient) =>
  allowAction(player, "letter", MESSAGE_SECONDS) || privateLimit.take(address);

const allowContact = ({ player, address }: ChatClient, receiver: string) =>
  allowAction(player, `approach ${receiver}`, CONTACT_SECONDS) || contactLimit.take(address, receiver);

export function checkMessageRate(
  client: ChatClient,
  { channelType, channelId, gameType, receiverId }: Draft,
  store: ChatStore,
) {
  const { id, player, address } = client;
  const interval = chatLimit[channelType]?.frequency ?? 1;
  // All private conversations and groups share one limit. Otherwise a player could avoid it by writing to
  // many others.
  if (channelType === PrivateChat || channelType === GroupChat) {
    const isShare = gameType === chatGameType.share;
    requireWithinLimit(
      allowAction(
        player,
        isShare ? "shares" : "talks",
        interval,
        isShare ? SHARE_BURST_SECONDS : BURST_SECONDS,
      ),
    );
    requireWithinLimit(
      store.writesToAcquaintances(channelId, id) || allowContact(client, receiverId || channelId),
    );
    return requireWithinLimit(allowMessage(client));
  }
  requireWithinLimit(allowAction(player, `${channelId} ${gameType}`, interval, TOLERANCE_SECONDS));
  if (channelType === AllianceChat || publicLimit.take(address)) return;
  requireWithinLimit(
    store.hasPriority(channelId, id) && allowAction(player, "in a crowd", interval, TOLERANCE_SECONDS),
  );
}

/**
 * Whether to hide a message from players at other addresses, because too many messages have come from the
 * sender's address. Counts the message toward that limit, unless the sender is one of the `MIN_SPEAKERS` with
 * priority.
 */
export const isFlooding = (
  { id, address }: ChatClient,
  { channelType, channelId }: Draft,
  store: ChatStore,
) =>
  isPublic(channelType) && !store.hasPriority(channelId, id, MIN_SPEAKERS) && !publicReachLimit.take(address);

/**
 * Limits changes to groups, because all members are notified, and players are added without being asked. Muted
 * players can't make any, because groups have names.
 */
export function checkGroupRate(client: ChatClient) {
  checkNotMuted(client.id);
  requireWithinLimit(
    allowAction(client.player, "groups", 1, BURST_SECONDS) && allowContact(client, "groups"),
  );
}

/**
 * Seconds after which a player may send the same person another friend request. Two more are allowed
 * immediately, because a tap may have been a mistake.
 */
const REPEAT_REQUEST_SECONDS = 600;

/**
 * Limits friend requests, because each one notifies its receiver immediately. Muted players can't send any,
 * because the requests contain a text.
 */
export function checkFriendRate(player: Player, receiverId: number) {
  checkNotMuted(player.id);
  requireWithinLimit(
    allowAction(player, "friends", 1, BURST_SECONDS) &&
      allowAction(player, `friend ${receiverId}`, REPEAT_REQUEST_SECONDS, 2 * REPEAT_REQUEST_SECONDS),
  );
}
