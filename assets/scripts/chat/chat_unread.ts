import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import type { emChatChannel } from "#scripts/commons/chat/im_models";
import { GameEventType } from "#scripts/global/facts/game_event";
import { ChatSetup } from "./chat_setup";

/** Counts the private messages that the player has not seen, on his device. */
export abstract class ChatUnread extends ChatSetup {
  /** As it is stored; empty while it has not been read. */
  private _sessionUnreadData = "";

  private get unreadKey() {
    return `chat_session_unread_${UserInfo.playerId}`;
  }

  /** By channel id. */
  getSessionUnreadMsgCntMap(): Map<string, number> {
    if (!this.getSystemUnlock()) return new Map();
    this._sessionUnreadData ||= core.Storage.getItem(this.unreadKey, "[]");
    try {
      return new Map(JSON.parse(this._sessionUnreadData));
    } catch {
      return new Map();
    }
  }

  setSessionUnreadMsgCntMap(counts: Map<string, number>) {
    if (!this.getSystemUnlock()) return;
    const text = JSON.stringify([...counts]);
    if (text !== this._sessionUnreadData) core.Storage.setItem(this.unreadKey, text);
    this._sessionUnreadData = text;
    Notifier.trigger(GameEventType.CHAT_PRIVATE_RED_SYNC);
  }

  setSessionUnreadMsgCnt(channel: emChatChannel, playerId: number, count: number) {
    this.countUnread(this.getChannelId(channel, playerId), () => count);
  }

  getSessionUnreadMsgCnt(channel: emChatChannel, playerId: number) {
    return this.getSessionUnreadMsgCntMap().get(this.getChannelId(channel, playerId)) ?? 0;
  }

  clearSessionUnreadCnt() {
    this.setSessionUnreadMsgCntMap(new Map());
  }

  protected countUnread(channelId: string, change: (count: number) => number) {
    const counts = this.getSessionUnreadMsgCntMap();
    this.setSessionUnreadMsgCntMap(counts.set(channelId, change(counts.get(channelId) ?? 0)));
  }

  /** The next player on this device has other counts. */
  override UnInit() {
    super.UnInit();
    this._sessionUnreadData = "";
  }
}
