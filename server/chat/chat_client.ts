import type { WebSocket } from "ws";
import { type ChatFields, type ChatMessageName, encodeChatFrame } from "#scripts/protocol/chat_codec";
import {
  emChatChannelType,
  findPrivatePartner,
  GroupStatusType,
  getActivityChannelId,
  getGuildChannelId,
  getServerRegion,
  getWorldChannelId,
  PushMsgReqId,
  SYSTEM_USER_ID,
} from "#scripts/protocol/chat_codes";
import type { Player } from "#server/game/player";
import { isSameAddress } from "#server/game/shared_address";
import { Outbox } from "#server/outbox";
import type { ChatStore, Message, MessageHead } from "./chat_store";

/**
 * A player's connection to the chat. The player is identified when it opens, so messages can't claim another
 * sender.
 */
export class ChatClient {
  /** Channels to which the client has subscribed. Private conversations and groups need no subscription. */
  readonly joinedChannels = new Set<string>();
  /** Language of the player's client. Empty until the client has requested its chat settings. */
  language = "";
  /**
   * ID of the last private message sent to the client. It counts as received once the client sends something.
   */
  private lastSentId = 0;
  private readonly outbox: Outbox;

  constructor(
    readonly player: Player,
    readonly appId: number,
    private readonly socket: WebSocket,
    private readonly store: ChatStore,
    /** IP address of the client. */
    readonly address?: string,
  ) {
    this.outbox = new Outbox(socket, true);
  }

  get id() {
    return this.player.id;
  }

  get member() {
    return this.store.getMember(this.id);
  }

  /**
   * Private conversations. Those that others began in another app are left out, because this client could
   * neither show nor delete them.
   */
  get talks() {
    return this.member.talks.filter(
      (channelId) => this.getChannelType(channelId) === emChatChannelType.PrivateChat,
    );
  }

  /** Queues a message for the next `flush`, which follows once the related changes are saved. */
  push<Name extends ChatMessageName>(name: Name, fields: ChatFields<Name>) {
    this.respond(name, fields, PushMsgReqId);
  }

  respond<Name extends ChatMessageName>(
    name: Name,
    fields: ChatFields<Name>,
    reqId: Parameters<typeof encodeChatFrame>[2],
  ) {
    this.outbox.add(encodeChatFrame(name, fields, reqId));
  }

  flush() {
    this.outbox.flush();
  }

  /**
   * Drops the queued messages, because the related changes were undone. Private messages that weren't
   * confirmed yet are sent again later.
   */
  rollBack() {
    this.outbox.clear();
    this.lastSentId = 0;
  }

  send(message: Message, fields: ChatFields<"NewMessagePush">) {
    this.push("NewMessagePush", fields);
    if (message.channelType === emChatChannelType.PrivateChat) this.lastSentId = message.id;
  }

  /** Marks everything sent so far as received, because the client has sent something. */
  confirmReceivedMessages() {
    if (this.lastSentId === 0) return;
    this.store.editMember(this.id).heard = Math.max(this.member.heard, this.lastSentId);
    this.lastSentId = 0;
  }

  disconnect() {
    this.flush();
    this.socket.close();
  }

  /** Returns the channel's type, or undefined if the player doesn't belong to it. */
  getChannelType(channelId: string): emChatChannelType | undefined {
    const { WorldChat, CustomChat, AllianceChat, PrivateChat, GroupChat } = emChatChannelType;
    const { ServerId, GuildManager } = this.player.record;
    const world = getWorldChannelId(this.appId, getServerRegion(this.appId, ServerId));
    if (channelId === world) return WorldChat;
    if (channelId === getActivityChannelId(world)) return CustomChat;
    const { GuildId } = GuildManager;
    if (GuildId > 0 && channelId === getGuildChannelId(this.appId, GuildId)) return AllianceChat;
    const other = findPrivatePartner(this.appId, channelId, this.id);
    // The system user is the game itself, so a conversation with it isn't valid, even if an old one exists.
    if (other && other !== SYSTEM_USER_ID) return PrivateChat;
    const group = this.store.getGroup(channelId);
    const isOpen = group?.status === GroupStatusType.GroupStatusTypeNomal;
    return isOpen && group.members.includes(this.id) ? GroupChat : undefined;
  }

  canSee(channelId: string, { id, sender, isKeptBack, isLoud }: MessageHead) {
    if (isKeptBack && sender !== this.id) return false;
    if (isLoud && !isSameAddress(sender, this.id)) return false;
    return id > (this.member.forgotten[channelId] ?? 0);
  }
}
