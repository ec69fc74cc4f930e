import { clock } from "#engine/clock";
import { CommonOpCode, chatGameType, emChatChannelType, MessageType } from "#scripts/protocol/chat_codes";
import { readCallForHelp, readPurchase, readShare } from "#scripts/protocol/chat_contents";
import { tables } from "#server/game/tables";
import type { Message } from "./chat_book";
import { ChatRefusal } from "./chat_handler";

const { WorldChat, AllianceChat, CustomChat, PrivateChat } = emChatChannelType;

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

/** Seconds that a message may travel faster than the one before. */
const JITTER = 1;
/** The game's own messages are short, too. */
const LONGEST_JSON = 300;

type Draft = Omit<Message, "id">;

/** Every message is shown to others as what it says it is: a purchase, a call for help. */
function isGenuine({ type, gameType, content, sender }: Draft) {
  const notices = Object.values(tables.ChatNoticeConfigData.getAll());
  if (type === MessageType.GameDefine) {
    const product = gameType === chatGameType.charge && readPurchase(content)?.productId;
    return Boolean(product) && notices.some(({ productId }) => productId === product);
  }
  if (type !== MessageType.Text) return false;
  if (gameType === chatGameType.text) return true;
  if (gameType === chatGameType.bbqsos) return readCallForHelp(content)?.playerUid === sender;
  const item = gameType === chatGameType.share && readShare(content)?.shareItemId;
  return Boolean(item) && notices.some(({ shareData }) => shareData === item);
}

export function checkContent(draft: Draft) {
  const { content, gameType, channelType, sender } = draft;
  if (!content.trim()) throw new ChatRefusal(CommonOpCode.ContentEmpty);
  const rules = chatLimit[channelType];
  const longest = gameType || !rules ? LONGEST_JSON : longestOf(sender, rules);
  if (content.length > longest || !isGenuine(draft)) throw new ChatRefusal(CommonOpCode.CommonInvalidArgs);
}

/** When each player last wrote what kind of message where. */
const lastTimes = new WeakMap<object, Map<string, number>>();

export function checkPace(speaker: object, { channelType, channelId, gameType }: Draft) {
  const times = lastTimes.get(speaker) ?? new Map<string, number>();
  lastTimes.set(speaker, times);
  const key = `${channelId} ${gameType}`;
  const pause = (chatLimit[channelType]?.frequency ?? 1) - JITTER;
  const now = clock.steady();
  if (now - (times.get(key) ?? Number.NEGATIVE_INFINITY) < pause * 1000)
    throw new ChatRefusal(CommonOpCode.ExceedRateLimit);
  times.set(key, now);
}
