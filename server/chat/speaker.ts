import type { WebSocket } from "ws";
import { type ChatDraft, type ChatMessageName, chatFrame } from "#scripts/protocol/chat_codec";
import {
  activityChannelId,
  emChatChannelType,
  GroupStatusType,
  guildChannelId,
  otherInPrivate,
  PushMsgReqId,
  SYSTEM_USER,
  serverRegion,
  worldChannelId,
} from "#scripts/protocol/chat_codes";
import { liveTogether } from "#server/game/housemates";
import type { Player } from "#server/game/player";
import { Outbox } from "#server/outbox";
import type { ChatBook, Message, MessageHead } from "./chat_book";

/** A player at his end of the line. Who he is, the game knows; no message can change it. */
export class Speaker {
  /** Channels whose news he wants. Private ones and groups he hears anyhow. */
  readonly joined = new Set<string>();
  /** That his game is in. */
  language = "";
  /** The last private message that was sent to him. Nobody knows whether it has arrived until he says something. */
  private told = 0;
  private readonly outbox: Outbox;

  constructor(
    readonly player: Player,
    readonly appId: number,
    private readonly socket: WebSocket,
    private readonly book: ChatBook,
    /** Of his machine. */
    readonly address?: string,
  ) {
    this.outbox = new Outbox(socket, true);
  }

  get id() {
    return this.player.id;
  }

  get member() {
    return this.book.member(this.id);
  }

  /** Private ones. Where others have begun them through another app, his client could neither show nor end them. */
  get talks() {
    return this.member.talks.filter((channelId) => this.typeOf(channelId) === emChatChannelType.PrivateChat);
  }

  /** Leaves with the next `flush`, when what it tells is kept. */
  push<Name extends ChatMessageName>(name: Name, fields: ChatDraft<Name>) {
    this.answer(name, fields, PushMsgReqId);
  }

  answer<Name extends ChatMessageName>(
    name: Name,
    fields: ChatDraft<Name>,
    reqId: Parameters<typeof chatFrame>[2],
  ) {
    this.outbox.add(chatFrame(name, fields, reqId));
  }

  flush() {
    this.outbox.flush();
  }

  /** What he was to be told has not happened. What he has not confirmed yet comes again. */
  takeBack() {
    this.outbox.clear();
    this.told = 0;
  }

  tell(message: Message, fields: ChatDraft<"NewMessagePush">) {
    this.push("NewMessagePush", fields);
    if (message.channelType === emChatChannelType.PrivateChat) this.told = message.id;
  }

  /** He is there, so what he was told has arrived. */
  confirm() {
    if (this.told === 0) return;
    this.book.openMember(this.id).heard = Math.max(this.member.heard, this.told);
    this.told = 0;
  }

  hangUp() {
    this.flush();
    this.socket.close();
  }

  /** What kind of channel it is to him; nothing for those that are not his. */
  typeOf(channelId: string): emChatChannelType | undefined {
    const { WorldChat, CustomChat, AllianceChat, PrivateChat, GroupChat } = emChatChannelType;
    const { ServerId, GuildManager } = this.player.record;
    const world = worldChannelId(this.appId, serverRegion(this.appId, ServerId));
    if (channelId === world) return WorldChat;
    if (channelId === activityChannelId(world)) return CustomChat;
    const { GuildId } = GuildManager;
    if (GuildId > 0 && channelId === guildChannelId(this.appId, GuildId)) return AllianceChat;
    const other = otherInPrivate(this.appId, channelId, this.id);
    // Nobody is the game itself, whatever somebody once wrote under its id.
    if (other && other !== SYSTEM_USER) return PrivateChat;
    const group = this.book.group(channelId);
    const isOpen = group?.status === GroupStatusType.GroupStatusTypeNomal;
    return isOpen && group.members.includes(this.id) ? GroupChat : undefined;
  }

  maySee(channelId: string, { id, sender, isKeptBack, isLoud }: MessageHead) {
    if (isKeptBack && sender !== this.id) return false;
    if (isLoud && !liveTogether(sender, this.id)) return false;
    return id > (this.member.forgotten[channelId] ?? 0);
  }
}
