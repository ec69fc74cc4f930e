import { clock } from "#engine/clock";
import { emChatChannelType, partnerIn } from "#scripts/protocol/chat_codes";
import { crowdsLast, findCrowd, foremost, liveTogether } from "#server/game/housemates";
import { isInhabitant } from "#server/game/inhabitants/people";
import type { Players } from "#server/game/players";
import type { SharedBook, Shelf } from "#server/game/shared_book";

export interface Message {
  id: number;
  /** Milliseconds. */
  time: number;
  channelType: number;
  channelId: string;
  sender: number;
  content: string;
  type: number;
  gameType: number;
  serverId: string;
  receiverId: string;
  /** By the sender's clock. Tells a message that comes again from another one with the same words. */
  sentAt: number;
  /** Nobody but the sender may see it. */
  isKeptBack?: boolean;
  /** One of more than anybody elsewhere cares to read: only those at the sender's address may see it. */
  isLoud?: boolean;
}

/** What channels know of each of their messages: nobody reads a hundred to add one. */
export type MessageHead = Pick<Message, "id" | "sender" | "sentAt" | "isKeptBack" | "isLoud">;

export interface Apply {
  from: number;
  reason: string;
  /** Milliseconds. */
  time: number;
}

/** What the chat remembers of a player. */
export interface Member {
  friends: readonly number[];
  applies: readonly Apply[];
  /** Those who have an apply of his. */
  asked: readonly number[];
  blocked: readonly number[];
  /** Ids of the private channels. */
  talks: readonly string[];
  /** Ids of their channels. */
  groups: readonly string[];
  /** The last private message that went out to him. */
  heard: number;
  /** What he has thrown away: the last message by private channel. */
  forgotten: Readonly<Record<string, number>>;
  reports: { readonly until: number; readonly about: readonly string[] };
}

export interface Group {
  name: string;
  pic: string;
  status: number;
  owner: number;
  admins: readonly number[];
  members: readonly number[];
}

export interface Report {
  by: number;
  about: number;
  messageId: number;
  source: number;
  reasons: number[];
  time: number;
}

declare module "#server/game/shared_book" {
  interface SharedSlots {
    /** The id of the latest message or group, and how many reports there were. */
    chat: { lastId: number; reports: number };
  }
  interface SharedShelves {
    chatMessages: Message;
    /** By channel. */
    chatChannels: MessageHead[];
    chatMembers: Member;
    /** By channel. */
    chatGroups: Group;
    /** The latest, in turn. */
    chatReports: Report;
  }
}

const MESSAGES_KEPT = 100;
/** From one address, when others want the places: no client shows more. */
const KEPT_FROM_HOME = 50;
/** When more speak from one address, there is room for so many: a class was there before the guests that a script makes. */
const CLASS = 40;
/** Of a client's history. */
const FIRST_PAGE = 30;
/** So much of it one address may fill by itself, however many others have spoken. */
const MONOLOGUE = 10;
const REPORTS_KEPT = 1000;
/**
 * Talks with those who are no friends: so many in which he has said something, and as many others. All of them are opened
 * at each login.
 */
export const MOST_TALKS = 100;

export const newMember = (): Member => ({
  friends: [],
  applies: [],
  asked: [],
  blocked: [],
  talks: [],
  groups: [],
  heard: 0,
  forgotten: {},
  reports: { until: 0, about: [] },
});

/** Whether everybody may listen. */
export const isPublic = (channelType: number) =>
  channelType === emChatChannelType.WorldChat || channelType === emChatChannelType.CustomChat;

export const headOf = ({ id, sender, sentAt, isKeptBack, isLoud }: Message): MessageHead => ({
  ...{ id, sender, sentAt },
  ...(isKeptBack && { isKeptBack }),
  ...(isLoud && { isLoud }),
});

/**
 * Everything that was said, and who stands how to whom. What it gives is only good here and now; to change a member or a
 * group, open it.
 */
export class ChatBook {
  private readonly messages: Shelf<Message>;
  private readonly channels: Shelf<MessageHead[]>;
  private readonly members: Shelf<Member>;
  private readonly groups: Shelf<Group>;
  private readonly shared: SharedBook;

  constructor(private readonly players: Players) {
    const { shared } = players;
    this.shared = shared;
    this.messages = shared.shelf("chatMessages");
    this.channels = shared.shelf("chatChannels");
    this.members = shared.shelf("chatMembers");
    this.groups = shared.shelf("chatGroups");
  }

  member(id: number): Readonly<Member> {
    return this.members.look(id) ?? newMember();
  }

  openMember(id: number): Member {
    return this.members.open(id, newMember);
  }

  message(id: number): Readonly<Message> | undefined {
    return this.messages.look(id);
  }

  headsIn(channelId: string): readonly MessageHead[] {
    return this.channels.look(channelId) ?? [];
  }

  messagesIn(channelId: string) {
    return this.headsIn(channelId).flatMap(({ id }) => this.message(id) ?? []);
  }

  add(draft: Omit<Message, "id">): Message {
    const message = { ...draft, id: this.newId() };
    const channel = this.channels.open(draft.channelId, () => []);
    this.messages.put(message.id, message);
    channel.push(headOf(message));
    if (isPublic(draft.channelType)) this.leaveRoom(channel, draft.sender);
    if (channel.length > MESSAGES_KEPT) {
      const gone = this.firstToGo(channel);
      channel.splice(channel.indexOf(gone), 1);
      this.messages.remove(gone.id);
    }
    return message;
  }

  /**
   * For others on the first page: who comes in elsewhere finds only the latest of what one address has said by itself,
   * however slowly. Where people take turns, or hardly anybody else speaks, the page is full, and whoever knows of a message
   * can still read it.
   */
  private leaveRoom(channel: MessageHead[], speaker: number) {
    const heard = channel.filter(({ isLoud }) => !isLoud);
    const others = heard.filter(({ sender }) => !isInhabitant(sender) && !liveTogether(sender, speaker));
    let room = Math.max(MONOLOGUE, FIRST_PAGE - others.length);
    for (const head of heard.reverse())
      if (!liveTogether(head.sender, speaker)) room += 1;
      else if (room > 0) room -= 1;
      else head.isLoud = true;
  }

  /** The oldest, but a crowd behind one address pushes out its own words. */
  private firstToGo(channel: readonly MessageHead[]) {
    const one = findCrowd(
      channel.map(({ sender }) => sender),
      KEPT_FROM_HOME,
    );
    if (one === undefined) return channel[0];
    const crowd = channel.filter(({ sender }) => liveTogether(sender, one));
    const speakers = crowd.map(({ sender }) => sender);
    const staying = foremost(this.players, speakers, CLASS);
    return crowd.find(({ sender }) => !staying.includes(sender)) ?? crowd[0];
  }

  /** Whether somebody is one of those for whom there is room, however many speak from his address. */
  isForemost(channelId: string, id: number, most = CLASS) {
    const speakers = this.headsIn(channelId).map(({ sender }) => sender);
    const housemates = speakers.filter((speaker) => liveTogether(speaker, id));
    return foremost(this.players, [...housemates, id], most).includes(id);
  }

  /**
   * Whether somebody writes to his friends only, or has had an answer. In a group, those at his own address don't count: a
   * crowd would answer itself.
   */
  isWelcome(channelId: string, id: number) {
    const { friends } = this.member(id);
    const elsewhere = this.group(channelId)?.members.filter((member) => !liveTogether(member, id));
    const others = elsewhere ?? [partnerIn(channelId, id) ?? 0];
    const hasSpoken = (other: number) => this.headsIn(channelId).some(({ sender }) => sender === other);
    return others.every((other) => friends.includes(other)) || others.some(hasSpoken);
  }

  /** For those who may see the message. */
  openTalk({ channelId, sender, receiverId, isKeptBack }: Message) {
    for (const id of isKeptBack ? [sender] : [sender, Number(receiverId)]) {
      const { talks } = this.member(id);
      if (isInhabitant(id) || talks.includes(channelId)) continue;
      this.openMember(id).talks = [...talks, channelId];
      this.limitTalks(id);
    }
  }

  /**
   * Of those in which he has said something, the ones go in which nobody has written for longest. Of the others the
   * newest stays, and crowds go first.
   */
  limitTalks(id: number) {
    const { talks, friends } = this.member(id);
    if (talks.length <= MOST_TALKS) return;
    const strangers = talks
      .map((channelId) => ({
        channelId,
        partner: partnerIn(channelId, id) ?? 0,
        heads: this.headsIn(channelId),
      }))
      .filter(({ partner }) => !friends.includes(partner))
      .sort((one, other) => (other.heads.at(-1)?.id ?? 0) - (one.heads.at(-1)?.id ?? 0));
    const isOwn = ({ heads }: (typeof strangers)[number]) => heads.some(({ sender }) => sender === id);
    const own = strangers.filter(isOwn);
    const [newest, ...others] = strangers.filter((talk) => !isOwn(talk)).map(({ partner }) => partner);
    const staying = [newest, ...crowdsLast(this.players, others).slice(0, MOST_TALKS - 1)];
    const late = strangers.filter((talk) => !isOwn(talk) && !staying.includes(talk.partner));
    this.dropTalks(
      id,
      [...own.slice(MOST_TALKS), ...late].map(({ channelId }) => channelId),
    );
  }

  /** Of his own ones. The other one keeps what was said in them, for as long as he holds them himself. */
  dropTalks(id: number, channelIds: readonly string[]) {
    const gone = this.member(id).talks.filter((talk) => channelIds.includes(talk));
    if (gone.length === 0) return;
    const member = this.openMember(id);
    member.talks = member.talks.filter((talk) => !gone.includes(talk));
    for (const channelId of gone) {
      const partner = partnerIn(channelId, id) ?? 0;
      // Inhabitants would keep for ever what a player has thrown away.
      const isHeld = !isInhabitant(partner) && this.member(partner).talks.includes(channelId);
      if (!isHeld) this.removeAllIn(channelId);
    }
  }

  group(channelId: string): Readonly<Group> | undefined {
    return this.groups.look(channelId);
  }

  /** Of one that is there. */
  openGroup(channelId: string): Group {
    return this.groups.open(channelId, () => {
      throw new Error(`there is no group ${channelId}`);
    });
  }

  addGroup(appId: number, group: Group) {
    const channelId = `G${appId}_${this.newId()}`;
    this.groups.put(channelId, { ...group, members: [] });
    this.addToGroup(channelId, group.members);
    return channelId;
  }

  addToGroup(channelId: string, ids: readonly number[]) {
    const group = this.openGroup(channelId);
    group.members = [...group.members, ...ids];
    for (const member of ids.map((id) => this.openMember(id))) member.groups = [...member.groups, channelId];
  }

  takeFromGroup(channelId: string, ids: readonly number[]) {
    const group = this.openGroup(channelId);
    group.members = group.members.filter((id) => !ids.includes(id));
    group.admins = group.admins.filter((id) => !ids.includes(id));
    for (const member of ids.map((id) => this.openMember(id)))
      member.groups = member.groups.filter((one) => one !== channelId);
  }

  /** With all that was said in it: nobody can read it any more. */
  removeGroup(channelId: string) {
    this.takeFromGroup(channelId, this.openGroup(channelId).members);
    this.removeAllIn(channelId);
    this.groups.remove(channelId);
  }

  private removeAllIn(channelId: string) {
    for (const { id } of this.headsIn(channelId)) this.messages.remove(id);
    this.channels.remove(channelId);
  }

  /** For those who look after the game. */
  addReport(report: Report) {
    const place = this.numbers.reports++ % REPORTS_KEPT;
    this.shared.shelf("chatReports").put(place, report);
  }

  /** Those of hours that an older copy of the players lacks never come again: open pages would take new messages for them. */
  private newId() {
    const { numbers } = this;
    numbers.lastId = Math.max(numbers.lastId + 1, clock.now());
    return numbers.lastId;
  }

  private get numbers() {
    return this.shared.open("chat", () => ({ lastId: 0, reports: 0 }));
  }
}
