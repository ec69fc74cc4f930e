import { mkdirSync } from "node:fs";
import { dirname } from "node:path";
import { pack, unpack } from "#scripts/protocol/message_pack";
import { readKept } from "#server/kept_file";
import { replaceFile } from "#server/replace_file";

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

export interface Apply {
  from: number;
  reason: string;
  /** Milliseconds. */
  time: number;
}

/** What the chat remembers of a player. */
export interface Member {
  friends: number[];
  applies: Apply[];
  blocked: number[];
  /** Ids of the private channels. */
  talks: string[];
  /** The last private message that went out to him. */
  heard: number;
  /** What he has thrown away: the last message by private channel. */
  forgotten: Record<string, number>;
  reports: { until: number; about: string[] };
}

export interface Group {
  name: string;
  pic: string;
  status: number;
  owner: number;
  admins: number[];
  members: number[];
}

export interface Report {
  by: number;
  about: number;
  messageId: number;
  source: number;
  reasons: number[];
  time: number;
}

interface Book {
  lastId: number;
  channels: Record<string, Message[]>;
  members: Record<number, Member>;
  groups: Record<string, Group>;
  reports: Report[];
}

/** How long changes gather before they are written, in milliseconds. */
const DELAY = 1000;

const MESSAGES_KEPT = 100;
const REPORTS_KEPT = 1000;

/** Everything that was said, and who stands how to whom, in one file. */
export class ChatBook {
  private readonly book: Book;
  private readonly messages = new Map<number, Message>();
  private timer?: NodeJS.Timeout;
  private isSaved = true;

  constructor(private readonly file: string) {
    this.book = readKept<Book>(file, unpack, "friends and messages") ?? {
      lastId: 0,
      channels: {},
      members: {},
      groups: {},
      reports: [],
    };
    for (const message of Object.values(this.book.channels).flat()) this.messages.set(message.id, message);
  }

  member(id: number): Member {
    this.book.members[id] ??= {
      friends: [],
      applies: [],
      blocked: [],
      talks: [],
      heard: 0,
      forgotten: {},
      reports: { until: 0, about: [] },
    };
    return this.book.members[id];
  }

  /** Those who are waiting for an answer of others. */
  askedBy(id: number) {
    const asked = Object.entries(this.book.members).filter(([, { applies }]) =>
      applies.some(({ from }) => from === id),
    );
    return asked.map(([other]) => Number(other));
  }

  message(id: number) {
    return this.messages.get(id);
  }

  messagesIn(channelId: string): readonly Message[] {
    return this.book.channels[channelId] ?? [];
  }

  add(draft: Omit<Message, "id">): Message {
    const message = { ...draft, id: this.newId() };
    this.book.channels[draft.channelId] ??= [];
    const channel = this.book.channels[draft.channelId];
    channel.push(message);
    this.messages.set(message.id, message);
    for (const { id } of channel.splice(0, channel.length - MESSAGES_KEPT)) this.messages.delete(id);
    return message;
  }

  group(channelId: string): Group | undefined {
    return Object.hasOwn(this.book.groups, channelId) ? this.book.groups[channelId] : undefined;
  }

  groupsOf(id: number) {
    return Object.entries(this.book.groups).filter(([, { members }]) => members.includes(id));
  }

  addGroup(appId: number, group: Group) {
    const channelId = `G${appId}_${this.newId()}`;
    this.book.groups[channelId] = group;
    return channelId;
  }

  /** With all that was said in it: nobody can read it any more. */
  removeGroup(channelId: string) {
    for (const { id } of this.messagesIn(channelId)) this.messages.delete(id);
    delete this.book.channels[channelId];
    delete this.book.groups[channelId];
  }

  /** For those who look after the game. */
  addReport(report: Report) {
    this.book.reports.push(report);
    this.book.reports.splice(0, this.book.reports.length - REPORTS_KEPT);
  }

  saveSoon() {
    this.isSaved = false;
    this.timer ??= setTimeout(() => this.save(), DELAY).unref();
  }

  save() {
    clearTimeout(this.timer);
    this.timer = undefined;
    if (this.isSaved) return;
    try {
      mkdirSync(dirname(this.file), { recursive: true });
      replaceFile(this.file, Buffer.from(pack(this.book)));
      this.isSaved = true;
    } catch (error) {
      console.error("The chat could not be saved; the next change tries again:", error);
    }
  }

  private newId() {
    this.book.lastId += 1;
    return this.book.lastId;
  }
}
