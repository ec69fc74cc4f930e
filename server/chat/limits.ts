import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { SPEAKING_PAYMENT } from "#scripts/game_data/rules/unlocks";
import { CommonOpCode, chatGameType, emChatChannelType, MessageType } from "#scripts/protocol/chat_codes";
import { readCallForHelp, readPurchase, readShare } from "#scripts/protocol/chat_contents";
import type { Player } from "#server/game/player";
import { setting, tables } from "#server/game/tables";
import { isUnlocked } from "#server/game/unlocks";
import { Pace, PaceByAddress } from "#server/pace";
import { type ChatBook, isPublic, type Message } from "./chat_book";
import { ChatRefusal } from "./chat_handler";
import type { Speaker } from "./speaker";

const { WorldChat, AllianceChat, CustomChat, PrivateChat, GroupChat } = emChatChannelType;

const limit = (frequency: number) => ({ lordLevel: 1, characterCount: 80, frequency });

/** Limits that the clients keep to, too. `frequency` is the number of seconds between two messages. */
const chatLimit: Partial<Record<number, ReturnType<typeof limit>>> = {
  [WorldChat]: limit(5),
  [AllianceChat]: limit(5),
  [CustomChat]: limit(5),
  [PrivateChat]: limit(1),
};

/** IDs of players who may write long messages with any characters. Their clients get the same list. */
export const chatNotLimitUid: number[] = [];
const LONGEST_UNLIMITED = 1000;

const longestOf = (player: number, { characterCount }: ReturnType<typeof limit>) =>
  chatNotLimitUid.includes(player) ? LONGEST_UNLIMITED : characterCount;

/** Returns the limits as they are sent to the player's client. */
export function chatConfigFor(player: number) {
  const own = Object.entries(chatLimit).map(([channel, rules]) => [
    channel,
    rules && { ...rules, characterCount: longestOf(player, rules) },
  ]);
  return JSON.stringify({ globalConfig: { chatLimit: Object.fromEntries(own) } });
}

/** Seconds by which messages may come early, because a slow connection delivers several at once. */
const JITTER = 10;
/** The same where few people read, so that a player may write more in one go. */
const AT_ONCE = 20;
/** The same for shares, because a player sends their farm to all friends in one go. */
const SHARED_AT_ONCE = 50;
/** Maximum length of the game's own messages, by type. Most of them only contain an ID. */
const longestOfGames: Partial<Record<number, number>> = {
  [chatGameType.share]: 100,
  [chatGameType.charge]: 100,
  [chatGameType.bbqsos]: 300,
};
const LONGEST_IN_GROUPS = 300;

/** Clients break a line where a player has typed "\n", too. */
const BREAKS = /\\n|\n/g;
const MOST_BREAKS = 4;

type Draft = Omit<Message, "id">;

/** Whether a message really is what it is shown as, such as a purchase or a call for help. */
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
export function withFewBreaks(content: string, sender: number) {
  if (chatNotLimitUid.includes(sender)) return content;
  let count = 0;
  return content.replace(BREAKS, (lineEnd) => (++count > MOST_BREAKS ? " " : lineEnd));
}

/**
 * Throws for new players, who may only read. Their clients tell them before they send anything. Of the codes
 * that clients have texts for, this one fits best.
 */
export function checkSpeech(record: GamePlayer) {
  const hasPaid = record.PayStatsManager.TotalPayCNY >= setting(SPEAKING_PAYMENT);
  if (!hasPaid && !isUnlocked(record, "ChatSpeak")) throw new ChatRefusal(CommonOpCode.Mute);
}

export function checkContent(draft: Draft, record: GamePlayer) {
  const { content, gameType, channelType, sender } = draft;
  if (!content.trim()) throw new ChatRefusal(CommonOpCode.ContentEmpty);
  const rules = chatLimit[channelType];
  const longest = longestOfGames[gameType] ?? (rules ? longestOf(sender, rules) : LONGEST_IN_GROUPS);
  if (content.length > longest || !isGenuine(draft, record))
    throw new ChatRefusal(CommonOpCode.CommonInvalidArgs);
}

const paces = new WeakMap<Player, Pace>();

/** Whether the player may do this again. `pause` and `ahead` are in seconds. */
function hasTurn(speaker: Player, kind: string, pause: number, ahead = 0) {
  const pace = paces.get(speaker) ?? new Pace();
  paces.set(speaker, pace);
  return pace.take(kind, pause * TIME_ONE_SEC, ahead * TIME_ONE_SEC);
}

function demand(isAllowed: boolean) {
  if (!isAllowed) throw new ChatRefusal(CommonOpCode.ExceedRateLimit);
}

/*
 * The following limits are shared by all players behind one address. A class of forty has room, however fast
 * they write; a script with a hundred guests soon has none. Since others may use the same address, something
 * is always left for each player, or for those with the most progress.
 */

/** Public messages, whoever can see them. */
const words = new PaceByAddress(TIME_ONE_SEC / 8, 100);
/**
 * Public messages that players elsewhere see, too: a class can say hello, and then send one message every two
 * seconds. The class itself sees all of its messages, and players elsewhere can still follow their own
 * conversation.
 */
const voices = new PaceByAddress(2 * TIME_ONE_SEC, 40);
/** Number of speakers per address whose messages are shown elsewhere in any case. */
const FEW = 3;

/**
 * Messages to friends, groups and other players. A class can show all its farms to all its friends, but
 * nobody can fill the disk.
 */
const letters = new PaceByAddress(TIME_ONE_SEC / 10, 2000);
/** Seconds after which each player may send one even if the address has none left. */
const LETTER = 10;

/** Messages and invitations to players who didn't ask for them: a whole class can greet somebody. */
const approaches = new PaceByAddress(5 * TIME_ONE_SEC, 100);
/** The same for these. */
const APPROACH = 600;

const mayWrite = ({ player, address }: Speaker) => hasTurn(player, "letter", LETTER) || letters.take(address);

const mayApproach = ({ player, address }: Speaker, whom: string) =>
  hasTurn(player, `approach ${whom}`, APPROACH) || approaches.take(address, whom);

export function checkPace(
  speaker: Speaker,
  { channelType, channelId, gameType, receiverId }: Draft,
  book: ChatBook,
) {
  const { id, player, address } = speaker;
  const pause = chatLimit[channelType]?.frequency ?? 1;
  // There is always somebody else to write to, so all private conversations and groups share one limit.
  if (channelType === PrivateChat || channelType === GroupChat) {
    const isShare = gameType === chatGameType.share;
    demand(hasTurn(player, isShare ? "shares" : "talks", pause, isShare ? SHARED_AT_ONCE : AT_ONCE));
    demand(book.isWelcome(channelId, id) || mayApproach(speaker, receiverId || channelId));
    return demand(mayWrite(speaker));
  }
  demand(hasTurn(player, `${channelId} ${gameType}`, pause, JITTER));
  if (channelType === AllianceChat || words.take(address)) return;
  demand(book.isForemost(channelId, id) && hasTurn(player, "in a crowd", pause, JITTER));
}

/** Whether to hide a message from players elsewhere. */
export const isTooLoud = ({ id, address }: Speaker, { channelType, channelId }: Draft, book: ChatBook) =>
  isPublic(channelType) && !book.isForemost(channelId, id, FEW) && !voices.take(address);

/** Limits changes of groups, because all members are notified, and nobody asks whether they want to join. */
export const checkGroupPace = (speaker: Speaker) =>
  demand(hasTurn(speaker.player, "groups", 1, AT_ONCE) && mayApproach(speaker, "groups"));

/**
 * Seconds after which a player may send the same person another friend request. Two more are allowed
 * immediately, because a tap may have been a mistake.
 */
const ASK_AGAIN = 600;

/** Limits friend requests, because each one notifies its receiver immediately. */
export const checkFriendPace = (speaker: Player, asked: number) =>
  demand(
    hasTurn(speaker, "friends", 1, AT_ONCE) && hasTurn(speaker, `friend ${asked}`, ASK_AGAIN, 2 * ASK_AGAIN),
  );
