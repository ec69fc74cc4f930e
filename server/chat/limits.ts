import { TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import type { GamePlayer } from "#scripts/entity/game_player";
import { SPEAKING_PAYMENT } from "#scripts/game_data/rules/unlocks";
import { CommonOpCode, chatGameType, emChatChannelType, MessageType } from "#scripts/protocol/chat_codes";
import { readCallForHelp, readPurchase, readShare } from "#scripts/protocol/chat_contents";
import type { Player } from "#server/game/player";
import { tables } from "#server/game/tables";
import { isUnlocked } from "#server/game/unlocks";
import { Pace, PaceByAddress } from "#server/pace";
import type { ChatBook, Message } from "./chat_book";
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
/** The game's own messages are short, too. Those that only name a thing are the shortest. */
const LONGEST_JSON = 300;
const LONGEST_NAMING = 100;

/** Clients break a line where a player has typed "\n", too. */
const BREAKS = /\\n|\n/g;
const MOST_BREAKS = 4;

type Draft = Omit<Message, "id">;

/** Every message is shown to others as what it says it is: a purchase, a call for help. */
function isGenuine({ type, gameType, content, sender }: Draft, record: GamePlayer) {
  const notices = Object.values(tables.ChatNoticeConfigData.getAll());
  if (type === MessageType.GameDefine) {
    const product = gameType === chatGameType.charge && readPurchase(content)?.productId;
    return Boolean(product) && notices.some(({ productId }) => productId === product);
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
  const hasPaid = record.PayStatsManager.TotalPayCNY >= tables.GlobalConfigData.getInt(SPEAKING_PAYMENT);
  if (!hasPaid && !isUnlocked(record, "ChatSpeak")) throw new ChatRefusal(CommonOpCode.Mute);
}

export function checkContent(draft: Draft, record: GamePlayer) {
  const { content, gameType, channelType, sender } = draft;
  if (!content.trim()) throw new ChatRefusal(CommonOpCode.ContentEmpty);
  const rules = chatLimit[channelType];
  const isNaming = gameType === chatGameType.share || gameType === chatGameType.charge;
  const longestJson = isNaming ? LONGEST_NAMING : LONGEST_JSON;
  const longest = gameType || !rules ? longestJson : longestOf(sender, rules);
  if (content.length > longest || !isGenuine(draft, record))
    throw new ChatRefusal(CommonOpCode.CommonInvalidArgs);
}

/**
 * What is said in public from one address: a class of forty has room, however fast each of them writes, and a script with
 * many guests waits. Where it has used up the room, the class still has its own.
 */
const crowds = new PaceByAddress(TIME_ONE_SEC / 8, 100);

/** What is written in private from one address: forty in a class can do it all the time, a script fills no disk. */
const letters = new PaceByAddress(TIME_ONE_SEC / 20, 400);
/** What one player gets from there of those who are no friends, as long as he says nothing: a whole class can greet him. */
const approaches = new PaceByAddress(TIME_ONE_SEC, 50);

const paces = new WeakMap<Player, Pace>();

function keepPace(speaker: Player, kind: string, pause: number, ahead: number) {
  const pace = paces.get(speaker) ?? new Pace();
  paces.set(speaker, pace);
  if (!pace.take(kind, pause * TIME_ONE_SEC, ahead * TIME_ONE_SEC))
    throw new ChatRefusal(CommonOpCode.ExceedRateLimit);
}

export function checkPace(
  { id, player, address }: Speaker,
  { channelType, channelId, gameType, receiverId }: Draft,
  book: ChatBook,
) {
  const pause = chatLimit[channelType]?.frequency ?? 1;
  // There is always somebody else to write to, so all private talks and groups have one pace.
  if (channelType === PrivateChat || channelType === GroupChat) {
    if (gameType === chatGameType.share) keepPace(player, "shares", pause, SHARED_AT_ONCE);
    else keepPace(player, "talks", pause, AT_ONCE);
    const isWelcome = channelType === GroupChat || book.hasAnswered(channelId, id);
    if (!letters.take(address) || !(isWelcome || approaches.take(address, receiverId)))
      throw new ChatRefusal(CommonOpCode.ExceedRateLimit);
    return;
  }
  keepPace(player, `${channelId} ${gameType}`, pause, JITTER);
  if (channelType === AllianceChat || crowds.take(address)) return;
  if (!book.isForemost(channelId, id)) throw new ChatRefusal(CommonOpCode.ExceedRateLimit);
  keepPace(player, "in a crowd", pause, JITTER);
}

/**
 * What everybody hears of one address: a class says hello, and then a word each second. It hears all that it says itself,
 * and those elsewhere can still read what they say to each other.
 */
const FEW = 5;
const voices = new PaceByAddress(TIME_ONE_SEC, 40);

/** Whether those elsewhere are spared a message. */
export const isTooLoud = ({ id, address }: Speaker, { channelType, channelId }: Draft, book: ChatBook) =>
  (channelType === WorldChat || channelType === CustomChat) &&
  !voices.take(address) &&
  !book.isForemost(channelId, id, FEW);

/** All members hear of what is changed in their group. */
export const checkGroupPace = (speaker: Player) => keepPace(speaker, "groups", 1, AT_ONCE);

/** Seconds after which somebody may ask the same one again. He may have tapped by mistake, so twice more at once. */
const ASK_AGAIN = 600;

/** Whoever is asked hears of it at once. */
export function checkFriendPace(speaker: Player, asked: number) {
  keepPace(speaker, "friends", 1, AT_ONCE);
  keepPace(speaker, `friend ${asked}`, ASK_AGAIN, 2 * ASK_AGAIN);
}
