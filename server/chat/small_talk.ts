import { clock } from "#engine/clock";
import { TIME_ONE_MIN_MSEC, TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { chatGameType, emChatChannelType, MessageType } from "#scripts/protocol/chat_codes";
import { getPlayerDirectory, isInhabitant } from "#server/game/inhabitants/player_directory";
import { createSeededRandom, pickRandomWith, shuffleWith } from "#server/game/inhabitants/seeded_random";
import type { ChatService } from "./chat_service";
import type { Message } from "./chat_store";
import { broadcast } from "./messages";
import {
  type ChatLanguage,
  conversationsByLanguage,
  type Lines,
  repliesByLanguage,
} from "./small_talk_lines";

/** Length of a time span in milliseconds. In each span, a channel has one conversation or none. */
const SPAN_MS = 14 * TIME_ONE_MIN_MSEC;
/** Probability that a span has no conversation. */
const SILENCE_CHANCE = 0.25;
/** Minimum and maximum number of milliseconds until an answer is typed. */
const ANSWER_DELAYS_MS = { min: 9 * TIME_ONE_SEC, max: 40 * TIME_ONE_SEC };
/**
 * Maximum age in milliseconds of the conversations that are generated when the first player opens a channel.
 */
const MAX_CONVERSATION_AGE_MS = 90 * TIME_ONE_MIN_MSEC;

/** Number of recent messages that an answer doesn't repeat. */
const RECENT_COUNT = 8;

type PendingMessage = Pick<Message, "channelId" | "channelType" | "time" | "sender" | "content">;

const CHINESE = /[\u4e00-\u9fa5]/;

/** Returns the language that inhabitants use with a player, by the language of the player's game. */
const getChatLanguage = (language = ""): ChatLanguage =>
  language.startsWith("zh") ? "zh" : language.startsWith("pt") ? "pt" : "en";

/**
 * Lets the inhabitants answer private messages, and chat among themselves, so that the world channel never
 * looks abandoned.
 */
export class SmallTalk {
  /** Time up to which the inhabitants' conversations were generated, by channel. */
  private readonly writtenUntil = new Map<string, number>();

  /** Messages that inhabitants are about to send to players. */
  private pendingMessages: PendingMessage[] = [];

  constructor(private readonly chat: ChatService) {}

  /**
   * Lets an inhabitant answer a private message, but not each one if the player sends several. Messages that
   * the game sends for the player, such as the news of a farm to all friends, get no answer.
   */
  answerPrivateMessage({ id, channelType, gameType, channelId, sender, content }: Message) {
    if (channelType !== emChatChannelType.PrivateChat || gameType !== chatGameType.text) return;
    const partner = channelId
      .split("_")
      .map(Number)
      .find((personId) => personId !== sender && isInhabitant(personId));
    if (!partner || this.pendingMessages.some((message) => message.channelId === channelId)) return;
    const random = createSeededRandom("answer", id);
    const time =
      clock.now() + ANSWER_DELAYS_MS.min + random() * (ANSWER_DELAYS_MS.max - ANSWER_DELAYS_MS.min);
    const recentAnswers = this.chat.store
      .getMessages(channelId)
      .slice(-RECENT_COUNT)
      .map((message) => message.content);
    const playersLanguage = getChatLanguage(this.chat.getClient(sender)?.language);
    const replyLanguage = CHINESE.test(content) ? "zh" : playersLanguage === "zh" ? "en" : playersLanguage;
    const candidates = repliesByLanguage[replyLanguage].filter((answer) => !recentAnswers.includes(answer));
    this.pendingMessages.push({
      channelId,
      channelType,
      time: Math.floor(time),
      sender: partner,
      content: pickRandomWith(random, candidates),
    });
  }

  /** Sends the answers that are due, and continues the conversations in all world channels with readers. */
  continueConversations() {
    const { WorldChat } = emChatChannelType;
    const now = clock.now();
    const dueMessages = this.pendingMessages.filter(({ time }) => time <= now);
    this.pendingMessages = this.pendingMessages.filter(({ time }) => time > now);
    // Drop answers to conversations that the player has deleted in the meantime.
    for (const message of dueMessages)
      if (this.chat.store.getHeads(message.channelId).length > 0) this.send(message);
    const continued = new Set<string>();
    for (const client of this.chat.getClients())
      for (const channelId of client.joinedChannels) {
        if (continued.has(channelId) || client.getChannelType(channelId) !== WorldChat) continue;
        continued.add(channelId);
        this.continueChannel(channelId, client.language);
      }
  }

  /**
   * Adds the messages that inhabitants have written in a channel since the last check. They only depend on
   * the channel, the language and the time, so a restart loses nothing.
   */
  continueChannel(channelId: string, language?: string) {
    const now = clock.now();
    const last = this.writtenUntil.get(channelId) ?? this.chat.store.getMessages(channelId).at(-1)?.time ?? 0;
    const since = Math.max(last, now - MAX_CONVERSATION_AGE_MS);
    this.writtenUntil.set(channelId, now);
    const spokenLanguage = getChatLanguage(language);
    for (let span = Math.floor(since / SPAN_MS); span <= now / SPAN_MS; span++)
      for (const { time, sender, content } of this.createConversation(channelId, span, spokenLanguage))
        if (time > since && time <= now)
          this.send({ channelId, channelType: emChatChannelType.WorldChat, time, sender, content });
  }

  private createConversation(channelId: string, span: number, language: ChatLanguage) {
    const random = createSeededRandom("small talk", channelId, span);
    if (random() < SILENCE_CHANCE) return [];
    const people = getPlayerDirectory(this.chat.players)
      .getInhabitants()
      .filter(({ name }) => CHINESE.test(name) === (language === "zh"));
    // Use all conversations once before repeating one.
    const conversations: readonly Lines[] = conversationsByLanguage[language];
    const roundRandom = createSeededRandom("round", channelId, Math.floor(span / conversations.length));
    const lines = shuffleWith(roundRandom, conversations)[span % conversations.length];
    const firstIndex = Math.floor(random() * people.length);
    let time = span * SPAN_MS + random() * (SPAN_MS - lines.length * ANSWER_DELAYS_MS.max);
    return lines.map((content, index) => {
      if (index > 0) time += ANSWER_DELAYS_MS.min + random() * (ANSWER_DELAYS_MS.max - ANSWER_DELAYS_MS.min);
      // Two inhabitants take turns.
      const sender = people[(firstIndex + (index % 2) * 7) % people.length].id;
      return { time: Math.floor(time), sender, content };
    });
  }

  private send(message: PendingMessage) {
    const kind = { type: MessageType.Text, gameType: chatGameType.text, serverId: "", receiverId: "" };
    broadcast(this.chat, this.chat.store.add({ ...message, sentAt: message.time, ...kind }));
  }
}
