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

/** Seconds between two messages. The clients keep to them, too. */
const chatLimit: Partial<Record<number, ReturnType<typeof limit>>> = {
  [WorldChat]: limit(5),
  [AllianceChat]: limit(5),
  [CustomChat]: limit(5),
  [PrivateChat]: limit(1),
};

/** Ids of players who may write at length, and with any signs. Their clients know them by the same list. */
export const chatNotLimitUid: number[] = [];
const LONGEST_UNLIMITED = 1000;

const longestOf = (player: number, { characterCount }: ReturnType<typeof limit>) =>
  chatNotLimitUid.includes(player) ? LONGEST_UNLIMITED : characterCount;

/** What a player's client is told of them. */
export function chatConfigFor(player: number) {
  const own = Object.entries(chatLimit).map(([channel, rules]) => [
    channel,
    rules && { ...rules, characterCount: longestOf(player, rules) },
  ]);
  return JSON.stringify({ globalConfig: { chatLimit: Object.fromEntries(own) } });
}

/** Seconds that a message may come ahead of its time: a weak line stands still, and then brings several at once. */
const JITTER = 10;
/** The same where few listen, and somebody may say more at once. */
const AT_ONCE = 20;
/** Whoever shares his farm shows it to all his friends. */
const SHARED_AT_ONCE = 50;
/** The game's own messages are short, too: most of them only name a thing. */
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

/** Every message is shown to others as what it says it is: a purchase, a call for help. */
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

/** Nobody's text pushes those of all others off the screen. */
export function withFewBreaks(content: string, sender: number) {
  if (chatNotLimitUid.includes(sender)) return content;
  let count = 0;
  return content.replace(BREAKS, (lineEnd) => (++count > MOST_BREAKS ? " " : lineEnd));
}

/**
 * Newcomers only listen. Their clients tell them so before they send anything. Of the refusals that clients have words
 * for, this one says it best.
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

/** `pause` and `ahead` in seconds. */
function hasTurn(speaker: Player, kind: string, pause: number, ahead = 0) {
  const pace = paces.get(speaker) ?? new Pace();
  paces.set(speaker, pace);
  return pace.take(kind, pause * TIME_ONE_SEC, ahead * TIME_ONE_SEC);
}

function demand(isAllowed: boolean) {
  if (!isAllowed) throw new ChatRefusal(CommonOpCode.ExceedRateLimit);
}

/*
 * What follows is shared by all behind one address. A class of forty has room, however fast each of them writes; a script
 * with a hundred guests soon has none. Since others may use the same address, something is always left to each, or to
 * those who have come farthest.
 */

/** Said in public. */
const words = new PaceByAddress(TIME_ONE_SEC / 8, 100);
/**
 * And heard by everybody: a class says hello, and later a word every other second. It hears all that it says itself, and
 * those elsewhere can still read what they say to each other.
 */
const voices = new PaceByAddress(2 * TIME_ONE_SEC, 40);
/** So many are heard in any case. */
const FEW = 3;

/** Written to friends, groups and others. A class can show all its farms to all its friends, but nobody fills the disk. */
const letters = new PaceByAddress(TIME_ONE_SEC / 10, 2000);
/** Each has one of his own after so many seconds. */
const LETTER = 10;

/** What reaches somebody who has not asked for it: a whole class can greet him. */
const approaches = new PaceByAddress(5 * TIME_ONE_SEC, 100);
/** Here, too. */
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
  // There is always somebody else to write to, so all private talks and groups have one pace.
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

/** Whether those elsewhere are spared a message. */
export const isTooLoud = ({ id, address }: Speaker, { channelType, channelId }: Draft, book: ChatBook) =>
  isPublic(channelType) && !book.isForemost(channelId, id, FEW) && !voices.take(address);

/** All members hear of what is changed in their group, and nobody asks them whether they want to be in it. */
export const checkGroupPace = (speaker: Speaker) =>
  demand(hasTurn(speaker.player, "groups", 1, AT_ONCE) && mayApproach(speaker, "groups"));

/** Seconds after which somebody may ask the same one again. He may have tapped by mistake, so twice more at once. */
const ASK_AGAIN = 600;

/** Whoever is asked hears of it at once. */
export const checkFriendPace = (speaker: Player, asked: number) =>
  demand(
    hasTurn(speaker, "friends", 1, AT_ONCE) && hasTurn(speaker, `friend ${asked}`, ASK_AGAIN, 2 * ASK_AGAIN),
  );
