import { clock } from "#engine/clock";
import { TIME_ONE_MIN_MSEC, TIME_ONE_SEC } from "#scripts/client_core/time/time_const";
import { chatGameType, emChatChannelType, MessageType } from "#scripts/protocol/chat_codes";
import { diceOf, pickWith, shuffleWith } from "#server/game/inhabitants/dice";
import { isInhabitant, peopleOf } from "#server/game/inhabitants/people";
import type { Message } from "./chat_book";
import type { ChatService } from "./chat_service";
import { spread } from "./messages";
import { answers, type Lines, smallTalk, type Tongue } from "./small_talk_lines";

/** One conversation falls into each span, or none. */
const SPAN = 14 * TIME_ONE_MIN_MSEC;
const SILENT = 0.25;
/** How long it takes to type an answer, at least and at most. */
const ANSWER = { soon: 9 * TIME_ONE_SEC, late: 40 * TIME_ONE_SEC };
/** So much of it a newcomer still finds. */
const MEMORY = 90 * TIME_ONE_MIN_MSEC;

/** Nobody says the same again so soon. */
const RECENT = 8;

type Letter = Pick<Message, "channelId" | "channelType" | "time" | "sender" | "content">;

const CHINESE = /[\u4e00-\u9fa5]/;

/** What somebody understands whose game is in that language. */
const tongueOf = (language = ""): Tongue =>
  language.startsWith("zh") ? "zh" : language.startsWith("pt") ? "pt" : "en";

/** The world's inhabitants chat a little among themselves, so that the world channel is never dead. */
export class SmallTalk {
  /** Until when it has been written down, by channel. */
  private readonly until = new Map<string, number>();

  /** What they are about to write to players. */
  private letters: Letter[] = [];

  constructor(private readonly chat: ChatService) {}

  /**
   * Whoever writes to one of them gets a word back, but not one for each of his own. To what the game says for him, such as
   * to all friends that he has a farm, they are silent.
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

  /** In all channels in which somebody listens. */
  goOn() {
    const { WorldChat } = emChatChannelType;
    const now = clock.now();
    const written = this.letters.filter(({ time }) => time <= now);
    this.letters = this.letters.filter(({ time }) => time > now);
    // Nobody holds a talk any more that the player has thrown away meanwhile.
    for (const letter of written) if (this.chat.book.headsIn(letter.channelId).length > 0) this.say(letter);
    const done = new Set<string>();
    for (const speaker of this.chat.speakers())
      for (const channelId of speaker.joined) {
        if (done.has(channelId) || speaker.typeOf(channelId) !== WorldChat) continue;
        done.add(channelId);
        this.goOnIn(channelId, speaker.language);
      }
  }

  /** What was said since the last look. The same channel says the same at the same time, so nothing is lost by a restart. */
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
    // All have their turn before one comes again.
    const known: readonly Lines[] = smallTalk[tongue];
    const round = diceOf("round", channelId, Math.floor(span / known.length));
    const lines = shuffleWith(round, known)[span % known.length];
    const first = Math.floor(dice() * people.length);
    let time = span * SPAN + dice() * (SPAN - lines.length * ANSWER.late);
    return lines.map((content, turn) => {
      if (turn > 0) time += ANSWER.soon + dice() * (ANSWER.late - ANSWER.soon);
      // Two who talk to each other, and take turns.
      const sender = people[(first + (turn % 2) * 7) % people.length].id;
      return { time: Math.floor(time), sender, content };
    });
  }

  private say(letter: Letter) {
    const kind = { type: MessageType.Text, gameType: chatGameType.text, serverId: "", receiverId: "" };
    spread(this.chat, this.chat.book.add({ ...letter, sentAt: letter.time, ...kind }));
  }
}
