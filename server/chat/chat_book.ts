import { partnerIn } from "#scripts/protocol/chat_codes";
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
}

/** What channels know of each of their messages: nobody reads a hundred to add one. */
export type MessageHead = Pick<Message, "id" | "sender" | "sentAt" | "isKeptBack">;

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
const REPORTS_KEPT = 1000;
/** Talks with those who are no friends. All of them are opened at each login. */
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

export const headOf = ({ id, sender, sentAt, isKeptBack }: Message): MessageHead => ({
  ...{ id, sender, sentAt },
  ...(isKeptBack && { isKeptBack }),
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

  constructor(private readonly shared: SharedBook) {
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
    for (const { id } of channel.splice(0, channel.length - MESSAGES_KEPT)) this.messages.remove(id);
    return message;
  }

  /** Of the talks with those who are no friends, the ones go in which nobody has written for longest. */
  limitTalks(id: number) {
    const { talks, friends } = this.member(id);
    if (talks.length <= MOST_TALKS) return;
    // One that has just been opened is still empty.
    const lastIn = (channelId: string) => this.headsIn(channelId).at(-1)?.id ?? Number.MAX_SAFE_INTEGER;
    const others = talks
      .filter((channelId) => !friends.includes(partnerIn(channelId, id) ?? 0))
      .map((channelId) => ({ channelId, last: lastIn(channelId) }))
      .sort((one, other) => other.last - one.last);
    this.dropTalks(
      id,
      others.slice(MOST_TALKS).map(({ channelId }) => channelId),
    );
  }

  /** Of his own ones. The other one keeps what was said in them, for as long as he holds them himself. */
  dropTalks(id: number, channelIds: readonly string[]) {
    const gone = this.member(id).talks.filter((talk) => channelIds.includes(talk));
    if (gone.length === 0) return;
    const member = this.openMember(id);
    member.talks = member.talks.filter((talk) => !gone.includes(talk));
    for (const channelId of gone)
      if (!this.member(partnerIn(channelId, id) ?? 0).talks.includes(channelId)) this.removeAllIn(channelId);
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

  private newId() {
    return ++this.numbers.lastId;
  }

  private get numbers() {
    return this.shared.open("chat", () => ({ lastId: 0, reports: 0 }));
  }
}
