import { clock } from "#engine/clock";
import { emChatChannelType, parsePrivatePartner } from "#scripts/protocol/chat_codes";
import { isInhabitant } from "#server/game/inhabitants/player_directory";
import type { Players } from "#server/game/players";
import {
  findCrowdMember,
  isSameAddress,
  selectByProgress,
  sortCrowdsLast,
} from "#server/game/shared_address";
import type { SharedCollection, SharedStore } from "#server/game/shared_store";

export interface Message {
  id: number;
  /** When the message was sent, in milliseconds. */
  time: number;
  channelType: number;
  channelId: string;
  sender: number;
  content: string;
  type: number;
  gameType: number;
  serverId: string;
  receiverId: string;
  /** Time by the sender's clock. It distinguishes a resent message from a new one with the same text. */
  sentAt: number;
  /** Whether only the sender can see the message. */
  isKeptBack?: boolean;
  /**
   * Whether only players at the sender's network address can see the message, because too many messages come
   * from there.
   */
  isLoud?: boolean;
}

/** The part of a message that its channel stores, so that adding a message doesn't load all others. */
export type MessageHead = Pick<Message, "id" | "sender" | "sentAt" | "isKeptBack" | "isLoud">;

export interface FriendRequest {
  from: number;
  reason: string;
  /** When the request was sent, in milliseconds. */
  time: number;
}

/** A player's data in the chat. */
export interface Member {
  friends: readonly number[];
  applies: readonly FriendRequest[];
  /** Players to whom this player has sent a friend request that is still pending. */
  asked: readonly number[];
  blocked: readonly number[];
  /** IDs of the private channels. */
  talks: readonly string[];
  /** Channel IDs of the groups. */
  groups: readonly string[];
  /** ID of the last private message that has reached the player. */
  heard: number;
  /** Conversations that the player has deleted: ID of the last message at that time, by private channel. */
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
  /** The reported text. Undefined if the message was already deleted, and in reports of older versions. */
  content?: string;
}

declare module "#server/game/shared_store" {
  interface SharedValues {
    /** `lastId` is the ID of the latest message or group, `reports` the number of reports so far. */
    chat: { lastId: number; reports: number };
  }
  interface SharedCollections {
    chatMessages: Message;
    /** Heads of each channel's messages, by channel ID. */
    chatChannels: MessageHead[];
    chatMembers: Member;
    /** By channel ID. */
    chatGroups: Group;
    /** The latest reports. New ones overwrite the oldest. */
    chatReports: Report;
  }
}

const MAX_MESSAGES_PER_CHANNEL = 100;
/**
 * Maximum number of messages in a full channel that are kept from one network address if others need the
 * space. Clients load this many by default.
 */
const MAX_KEPT_PER_ADDRESS = 50;
/**
 * Number of players per network address and channel who have priority: their messages are deleted last, and
 * they may still write when their address has reached its limit. If there are more, those with the most
 * progress have priority. This is enough for a school class, which a script can't push out with new guests.
 */
const MAX_PRIORITY_SPEAKERS = 40;
/** Number of messages on the first page of a client's history. */
const FIRST_PAGE_SIZE = 30;
/**
 * Number of messages on the first page that one network address can always fill, no matter how many others
 * have written.
 */
const MIN_PER_ADDRESS = 10;
const MAX_REPORTS = 1000;
/**
 * Maximum number of conversations with players who aren't friends: this many in which the player has written,
 * and as many others. All of them are loaded at each login.
 */
export const MAX_TALKS = 100;

export const createMember = (): Member => ({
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

/** Whether all players can read the channel. */
export const isPublic = (channelType: number) =>
  channelType === emChatChannelType.WorldChat || channelType === emChatChannelType.CustomChat;

export const toMessageHead = ({ id, sender, sentAt, isKeptBack, isLoud }: Message): MessageHead => ({
  id,
  sender,
  sentAt,
  ...(isKeptBack && { isKeptBack }),
  ...(isLoud && { isLoud }),
});

/**
 * Stores all messages, and the relations between players. Returned objects are only valid until the next
 * commit. To change a member or a group, use `editMember` or `editGroup`.
 */
export class ChatStore {
  private readonly messages: SharedCollection<Message>;
  private readonly channels: SharedCollection<MessageHead[]>;
  private readonly members: SharedCollection<Member>;
  private readonly groups: SharedCollection<Group>;
  private readonly shared: SharedStore;

  constructor(private readonly players: Players) {
    const { shared } = players;
    this.shared = shared;
    this.messages = shared.getCollection("chatMessages");
    this.channels = shared.getCollection("chatChannels");
    this.members = shared.getCollection("chatMembers");
    this.groups = shared.getCollection("chatGroups");
  }

  getMember(id: number): Readonly<Member> {
    return this.members.read(id) ?? createMember();
  }

  editMember(id: number): Member {
    return this.members.edit(id, createMember);
  }

  /**
   * Removes a player's messages, also reported ones, and relations to others. The player has to leave all
   * groups first.
   */
  removeMember(id: number) {
    for (const friend of this.getMember(id).friends) {
      const member = this.editMember(friend);
      member.friends = member.friends.filter((other) => other !== id);
    }
    for (const [channelId, heads] of this.channels.getAll()) {
      const others = heads.filter(({ sender }) => sender !== id);
      if (others.length === heads.length) continue;
      for (const head of heads) if (head.sender === id) this.messages.remove(head.id);
      this.channels.put(channelId, others);
    }
    const reports = this.shared.getCollection("chatReports");
    for (const [slot, { about }] of reports.getAll()) if (about === id) reports.remove(slot);
    this.members.remove(id);
  }

  getMessage(id: number): Readonly<Message> | undefined {
    return this.messages.read(id);
  }

  getHeads(channelId: string): readonly MessageHead[] {
    return this.channels.read(channelId) ?? [];
  }

  getMessages(channelId: string) {
    return this.getHeads(channelId).flatMap(({ id }) => this.getMessage(id) ?? []);
  }

  add(draft: Omit<Message, "id">): Message {
    const message = { ...draft, id: this.createId() };
    const channel = this.channels.edit(draft.channelId, () => []);
    this.messages.put(message.id, message);
    channel.push(toMessageHead(message));
    if (isPublic(draft.channelType)) this.hideFlood(channel, draft.sender);
    if (channel.length > MAX_MESSAGES_PER_CHANNEL) {
      const deleted = this.pickMessageToDelete(channel);
      channel.splice(channel.indexOf(deleted), 1);
      this.messages.remove(deleted.id);
    }
    return message;
  }

  /**
   * Hides older messages from an address that floods the channel, so that others have room on the first page.
   * The address keeps at least its latest `MIN_PER_ADDRESS` messages, more if few others have spoken, and one
   * more for each message from elsewhere. Clients that know of a hidden message can still read it.
   */
  private hideFlood(channel: MessageHead[], speakerId: number) {
    const visible = channel.filter(({ isLoud }) => !isLoud);
    const others = visible.filter(({ sender }) => !isInhabitant(sender) && !isSameAddress(sender, speakerId));
    let slots = Math.max(MIN_PER_ADDRESS, FIRST_PAGE_SIZE - others.length);
    for (const head of visible.reverse())
      if (!isSameAddress(head.sender, speakerId)) slots += 1;
      else if (slots > 0) slots -= 1;
      else head.isLoud = true;
  }

  /**
   * Returns the message to delete from a full channel: the oldest, or one from a network address with too
   * many messages.
   */
  private pickMessageToDelete(channel: readonly MessageHead[]) {
    const crowdedSpeaker = findCrowdMember(
      channel.map(({ sender }) => sender),
      MAX_KEPT_PER_ADDRESS,
    );
    if (crowdedSpeaker === undefined) return channel[0];
    const crowdMessages = channel.filter(({ sender }) => isSameAddress(sender, crowdedSpeaker));
    const speakers = crowdMessages.map(({ sender }) => sender);
    const priorityIds = selectByProgress(this.players, speakers, MAX_PRIORITY_SPEAKERS);
    return crowdMessages.find(({ sender }) => !priorityIds.includes(sender)) ?? crowdMessages[0];
  }

  /**
   * Whether the player is one of the `maxSpeakers` players who have priority at their network address. See
   * `MAX_PRIORITY_SPEAKERS`.
   */
  hasPriority(channelId: string, id: number, maxSpeakers = MAX_PRIORITY_SPEAKERS) {
    const speakers = this.getHeads(channelId).map(({ sender }) => sender);
    const neighbors = speakers.filter((speakerId) => isSameAddress(speakerId, id));
    return selectByProgress(this.players, [...neighbors, id], maxSpeakers).includes(id);
  }

  /**
   * Whether the player writes to friends only, or has received a reply. In a group, replies from the player's
   * own network address don't count, because one person may have many accounts there.
   */
  writesToAcquaintances(channelId: string, id: number) {
    const { friends } = this.getMember(id);
    const membersElsewhere = this.getGroup(channelId)?.members.filter((member) => !isSameAddress(member, id));
    const others = membersElsewhere ?? [parsePrivatePartner(channelId, id) ?? 0];
    const hasSpoken = (other: number) => this.getHeads(channelId).some(({ sender }) => sender === other);
    return others.every((other) => friends.includes(other)) || others.some(hasSpoken);
  }

  /** Adds the conversation to the list of each player who can see the message. */
  addTalk({ channelId, sender, receiverId, isKeptBack }: Message) {
    for (const id of isKeptBack ? [sender] : [sender, Number(receiverId)]) {
      const { talks } = this.getMember(id);
      if (isInhabitant(id) || talks.includes(channelId)) continue;
      this.editMember(id).talks = [...talks, channelId];
      this.limitTalks(id);
    }
  }

  /**
   * Removes conversations with strangers from the player's list if there are too many. Keeps the `MAX_TALKS`
   * most recent ones in which the player has written, and as many others: the newest, then those with players
   * whose network address few others share.
   */
  limitTalks(id: number) {
    const { talks, friends } = this.getMember(id);
    if (talks.length <= MAX_TALKS) return;
    const strangers = talks
      .map((channelId) => ({
        channelId,
        partner: parsePrivatePartner(channelId, id) ?? 0,
        heads: this.getHeads(channelId),
      }))
      .filter(({ partner }) => !friends.includes(partner))
      .sort((one, other) => (other.heads.at(-1)?.id ?? 0) - (one.heads.at(-1)?.id ?? 0));
    const hasWritten = ({ heads }: (typeof strangers)[number]) => heads.some(({ sender }) => sender === id);
    const answeredTalks = strangers.filter(hasWritten);
    const [newest, ...others] = strangers.filter((talk) => !hasWritten(talk)).map(({ partner }) => partner);
    const priorityIds = [newest, ...sortCrowdsLast(this.players, others).slice(0, MAX_TALKS - 1)];
    const dropped = strangers.filter((talk) => !hasWritten(talk) && !priorityIds.includes(talk.partner));
    this.dropTalks(
      id,
      [...answeredTalks.slice(MAX_TALKS), ...dropped].map(({ channelId }) => channelId),
    );
  }

  /**
   * Removes conversations from the player's list. The messages are kept until the other player has removed
   * the conversation as well.
   */
  dropTalks(id: number, channelIds: readonly string[]) {
    const removedIds = this.getMember(id).talks.filter((talk) => channelIds.includes(talk));
    if (removedIds.length === 0) return;
    const member = this.editMember(id);
    member.talks = member.talks.filter((talk) => !removedIds.includes(talk));
    for (const channelId of removedIds) {
      const partner = parsePrivatePartner(channelId, id) ?? 0;
      // Ignore inhabitants: they never delete a conversation, so it would be kept forever.
      const isListedByPartner = !isInhabitant(partner) && this.getMember(partner).talks.includes(channelId);
      if (!isListedByPartner) this.removeMessages(channelId);
    }
  }

  getGroup(channelId: string): Readonly<Group> | undefined {
    return this.groups.read(channelId);
  }

  /** Returns a group for editing. Throws if it doesn't exist. */
  editGroup(channelId: string): Group {
    return this.groups.edit(channelId, () => {
      throw new Error(`there is no chat group ${channelId}`);
    });
  }

  addGroup(appId: number, group: Group) {
    const channelId = `G${appId}_${this.createId()}`;
    this.groups.put(channelId, { ...group, members: [] });
    this.addToGroup(channelId, group.members);
    return channelId;
  }

  addToGroup(channelId: string, ids: readonly number[]) {
    const group = this.editGroup(channelId);
    group.members = [...group.members, ...ids];
    for (const member of ids.map((id) => this.editMember(id))) member.groups = [...member.groups, channelId];
  }

  removeFromGroup(channelId: string, ids: readonly number[]) {
    const group = this.editGroup(channelId);
    group.members = group.members.filter((id) => !ids.includes(id));
    group.admins = group.admins.filter((id) => !ids.includes(id));
    for (const member of ids.map((id) => this.editMember(id)))
      member.groups = member.groups.filter((groupId) => groupId !== channelId);
  }

  /** Removes a group with all its messages. */
  removeGroup(channelId: string) {
    this.removeFromGroup(channelId, this.editGroup(channelId).members);
    this.removeMessages(channelId);
    this.groups.remove(channelId);
  }

  private removeMessages(channelId: string) {
    for (const { id } of this.getHeads(channelId)) this.messages.remove(id);
    this.channels.remove(channelId);
  }

  /** Stores a report for the operators. */
  addReport(report: Report) {
    const slot = this.counters.reports++ % MAX_REPORTS;
    this.shared.getCollection("chatReports").put(slot, report);
  }

  /**
   * Returns an unused ID. IDs follow the clock. Otherwise a server with a restored older copy would reuse
   * some, and open pages would take new messages for ones that they already know.
   */
  private createId() {
    const { counters } = this;
    counters.lastId = Math.max(counters.lastId + 1, clock.now());
    return counters.lastId;
  }

  private get counters() {
    return this.shared.edit("chat", () => ({ lastId: 0, reports: 0 }));
  }
}
