import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import type { emChatChannel } from "#scripts/commons/chat/im_models";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { ChatRules } from "./chat_rules";
import type { ChatTabs } from "./chat_tabs";

/** Counts unread private messages, on this device. */
export class ChatUnread {
  /** The counts as a JSON string, as stored on this device. Empty before they are read. */
  private _sessionUnreadData = "";

  constructor(
    private readonly rules: ChatRules,
    private readonly tabs: ChatTabs,
  ) {}

  private get storageKey() {
    return `chat_session_unread_${UserInfo.playerId}`;
  }

  /** Number of unread messages, by channel ID. */
  getSessionUnreadMsgCntMap(): Map<string, number> {
    if (!this.rules.getSystemUnlock()) return new Map();
    this._sessionUnreadData ||= core.Storage.getItem(this.storageKey, "[]");
    try {
      return new Map(JSON.parse(this._sessionUnreadData));
    } catch {
      return new Map();
    }
  }

  setSessionUnreadMsgCntMap(counts: Map<string, number>) {
    if (!this.rules.getSystemUnlock()) return;
    const text = JSON.stringify([...counts]);
    if (text !== this._sessionUnreadData) core.Storage.setItem(this.storageKey, text);
    this._sessionUnreadData = text;
    Notifier.trigger(GameEventType.CHAT_PRIVATE_RED_SYNC);
  }

  setSessionUnreadMsgCnt(channel: emChatChannel, playerId: number, count: number) {
    const counts = this.getSessionUnreadMsgCntMap();
    this.setSessionUnreadMsgCntMap(counts.set(this.tabs.getChannelId(channel, playerId), count));
  }

  getSessionUnreadMsgCnt(channel: emChatChannel, playerId: number) {
    return this.getSessionUnreadMsgCntMap().get(this.tabs.getChannelId(channel, playerId)) ?? 0;
  }

  addToUnreadCount(channelId: string, count: number) {
    const counts = this.getSessionUnreadMsgCntMap();
    this.setSessionUnreadMsgCntMap(counts.set(channelId, (counts.get(channelId) ?? 0) + count));
  }

  clearSessionUnreadCnt() {
    this.setSessionUnreadMsgCntMap(new Map());
  }

  /** Forgets the counts, so that they are read from the device again when they are needed. */
  clear() {
    this._sessionUnreadData = "";
  }
}
