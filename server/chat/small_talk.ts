import { clock } from "#engine/clock";
import { TIME_ONE_MIN_MSEC, TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { chatGameType, emChatChannelType, MessageType } from "#scripts/protocol/chat_codes";
import { diceOf, pickWith, shuffleWith } from "#server/game/inhabitants/dice";
import { isInhabitant, peopleOf } from "#server/game/inhabitants/people";
import type { Message } from "./chat_book";
import type { ChatService } from "./chat_service";
import { spread } from "./messages";
import { answers, type Lines, smallTalk, type Tongue } from "./small_talk_lines";

/** Milliseconds. Each span of this length has one conversation, or none. */
const SPAN = 14 * TIME_ONE_MIN_MSEC;
/** Probability that a span has none. */
const SILENT = 0.25;
/** Minimum and maximum number of milliseconds until an answer is typed. */
const ANSWER = { soon: 9 * TIME_ONE_SEC, late: 40 * TIME_ONE_SEC };
/** Milliseconds of conversation that are filled in when the first player opens a channel. */
const MEMORY = 90 * TIME_ONE_MIN_MSEC;

/** Number of recent messages that an answer doesn't repeat. */
const RECENT = 8;

type Letter = Pick<Message, "channelId" | "channelType" | "time" | "sender" | "content">;

const CHINESE = /[\u4e00-\u9fa5]/;

/** The language in which inhabitants answer a player, by the language of the player's game. */
const tongueOf = (language = ""): Tongue =>
  language.startsWith("zh") ? "zh" : language.startsWith("pt") ? "pt" : "en";

/** Lets the inhabitants chat a little among themselves, so that the world channel is never dead. */
export class SmallTalk {
  /** Time up to which a channel's conversations have been written, by channel. */
  private readonly until = new Map<string, number>();

  /** Messages that inhabitants are about to send to players. */
  private letters: Letter[] = [];

  constructor(private readonly chat: ChatService) {}

  /**
   * Lets an inhabitant answer a private message, but not each one if the player sends several. Messages that
   * the game sends for the player, such as the news of a farm to all friends, get no answer.
   */
  listen({ id, channelType, gameType, channelId, sender, content }: Message) {
    if (channelType !== emChatChannelType.PrivateChat || gameType !== chatGameType.text) return;
    const partner = channelId
      .split("_")
      .map(Number)
      .find((one) => one !== sender && isInhabitant(one));
    if (!partner || this.letters.some((letter) => letter.channelId === channelId)) return;
    const dice = diceOf("answer", id);
    const time = clock.now() + ANSWER.soon + dice() * (ANSWER.late - ANSWER.soon);
    const known = this.chat.book
      .messagesIn(channelId)
      .slice(-RECENT)
      .map((message) => message.content);
    const own = tongueOf(this.chat.speaker(sender)?.language);
    const tongue = CHINESE.test(content) ? "zh" : own === "zh" ? "en" : own;
    const words = answers[tongue].filter((answer) => !known.includes(answer));
    this.letters.push({
      channelId,
      channelType,
      time: Math.floor(time),
      sender: partner,
      content: pickWith(dice, words),
    });
  }

  /** Sends the answers that are due, and continues the conversations in all channels with readers. */
  goOn() {
    const { WorldChat } = emChatChannelType;
    const now = clock.now();
    const written = this.letters.filter(({ time }) => time <= now);
    this.letters = this.letters.filter(({ time }) => time > now);
    // The player may have deleted the conversation in the meantime.
    for (const letter of written) if (this.chat.book.headsIn(letter.channelId).length > 0) this.say(letter);
    const done = new Set<string>();
    for (const speaker of this.chat.speakers())
      for (const channelId of speaker.joined) {
        if (done.has(channelId) || speaker.typeOf(channelId) !== WorldChat) continue;
        done.add(channelId);
        this.goOnIn(channelId, speaker.language);
      }
  }

  /**
   * Writes what was said since the last check. A channel's conversations follow from the time alone, so a
   * restart loses nothing.
   */
  goOnIn(channelId: string, language?: string) {
    const now = clock.now();
    const last = this.until.get(channelId) ?? this.chat.book.messagesIn(channelId).at(-1)?.time ?? 0;
    const since = Math.max(last, now - MEMORY);
    this.until.set(channelId, now);
    const tongue = tongueOf(language);
    for (let span = Math.floor(since / SPAN); span <= now / SPAN; span++)
      for (const { time, sender, content } of this.talk(channelId, span, tongue))
        if (time > since && time <= now)
          this.say({ channelId, channelType: emChatChannelType.WorldChat, time, sender, content });
  }

  private talk(channelId: string, span: number, tongue: Tongue) {
    const dice = diceOf("small talk", channelId, span);
    if (dice() < SILENT) return [];
    const people = peopleOf(this.chat.players)
      .madeUp()
      .filter(({ name }) => CHINESE.test(name) === (tongue === "zh"));
    // All conversations take place once before one is repeated.
    const known: readonly Lines[] = smallTalk[tongue];
    const round = diceOf("round", channelId, Math.floor(span / known.length));
    const lines = shuffleWith(round, known)[span % known.length];
    const first = Math.floor(dice() * people.length);
    let time = span * SPAN + dice() * (SPAN - lines.length * ANSWER.late);
    return lines.map((content, turn) => {
      if (turn > 0) time += ANSWER.soon + dice() * (ANSWER.late - ANSWER.soon);
      // Two inhabitants take turns.
      const sender = people[(first + (turn % 2) * 7) % people.length].id;
      return { time: Math.floor(time), sender, content };
    });
  }

  private say(letter: Letter) {
    const kind = { type: MessageType.Text, gameType: chatGameType.text, serverId: "", receiverId: "" };
    spread(this.chat, this.chat.book.add({ ...letter, sentAt: letter.time, ...kind }));
  }
}
