import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { ChatUser } from "#scripts/commons/chat/chat_user";
import { emChatChannel, type UserInfo } from "#scripts/commons/chat/im_models";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { openWindow } from "#scripts/global/windows/open_window";
import { toLong } from "#scripts/protocol/chat_codec";
import { emChatChannelType } from "#scripts/protocol/chat_codes";
import type { StoredMessage } from "./chat_kinds";
import { ChatLog } from "./chat_log";
import { getSysUser } from "./chat_names";
import type { ChatStore } from "./chat_store";
import type { ChatTabs } from "./chat_tabs";
import type { ChatUnread } from "./chat_unread";
import type { IMSdk } from "./im/im_sdk";

const { Private } = emChatChannel;
const { PrivateChat } = emChatChannelType;

/** The other player in a conversation. Most fields are missing for the game's own system user. */
export type SessionUser = Pick<ChatUser, "playerId" | "userName" | "userPic"> &
  Partial<ChatUser> & { isSys?: boolean };

export interface PrivateSession {
  key: "private";
  user: SessionUser;
  lastMsg?: StoredMessage;
}

/** The private conversations. */
export class ChatSessions {
  /** Conversations in the private tab; undefined before the first request. */
  _currentPrivateSessions?: PrivateSession[];
  /** Conversations that were started on this device, and that the server doesn't know yet. */
  private _localSessionData: PrivateSession[] = [];

  constructor(
    private readonly sdk: IMSdk,
    private readonly tabs: ChatTabs,
    private readonly store: ChatStore,
    private readonly unread: ChatUnread,
  ) {}

  getPrivateSessionLimit() {
    return SystemInfo.friendsConfig.chatSessionLimit || 100;
  }

  async getPrivateSessions(refresh = false): Promise<PrivateSession[]> {
    let sessions: PrivateSession[] = [];
    try {
      const ids = this.getServerPrivateSessionIds().join();
      const existingSessions = await this.getServerPrivateSessions(refresh);
      // The list is outdated if a conversation was started or deleted while the profiles were loading.
      const isOutdated = ids !== this.getServerPrivateSessionIds().join();
      // Keep the known conversations if there is no connection, because another attempt wouldn't help.
      if (isOutdated && this.sdk.isLogin()) return this.getPrivateSessions();
      const getLastTime = ({ user }: PrivateSession) =>
        this.store.getChatLastMsgServerTime(Private, user.playerId);
      sessions = [
        ...existingSessions.filter(({ user }) => user.isSys),
        ...this.getPrivateLocalSessions(),
        ...existingSessions.filter(({ user }) => !user.isSys).sort((a, b) => getLastTime(b) - getLastTime(a)),
      ];
    } catch (error) {
      ChatLog.log("loading the conversations failed:", error);
    }
    this._evictPrivateSession(sessions);
    this._currentPrivateSessions = sessions;
    Notifier.trigger(GameEventType.CHAT_CURRENT_PRIVATE_SESSIONS_SYNC);
    return sessions;
  }

  /**
   * Shortens the list to the maximum length, beginning at its end. Conversations with friends are only
   * removed if the others aren't enough.
   */
  _evictPrivateSession(sessions: PrivateSession[], force = false) {
    const limit = this.getPrivateSessionLimit();
    for (let index = sessions.length - 1; index >= 0 && sessions.length > limit; index--) {
      if (force || !bus.FriendsMgr.isMyFriend(sessions[index].user.playerId)) sessions.splice(index, 1);
    }
    if (sessions.length > limit && !force) this._evictPrivateSession(sessions, true);
  }

  // Conversations that the server knows

  /** IDs of the players in the conversations that the server knows. */
  getServerPrivateSessionIds() {
    return this.sdk.channelData.channelIds.flatMap(({ channelType, channelId }) =>
      channelType === PrivateChat ? (this.sdk.changePrivateChannelIdToGameUserId(channelId) ?? []) : [],
    );
  }

  hasServerPrivateSession(playerId: number) {
    return this.getServerPrivateSessionIds().includes(playerId);
  }

  /**
   * Returns the conversations that the server knows. With `refresh`, requests all profiles again, because
   * names and avatars may have changed.
   */
  async getServerPrivateSessions(refresh = false): Promise<PrivateSession[]> {
    const sessions: PrivateSession[] = [];
    const missingIds: number[] = [];
    for (const playerId of this.getServerPrivateSessionIds().reverse()) {
      const { userInfo } = this.sdk.getSenderInfoFromCache(playerId) ?? {};
      if (this.sdk.isSystemUid(playerId)) sessions.unshift(this.createSession(getSysUser()));
      else if (userInfo && !refresh) sessions.push(this.cvtUserToSession(userInfo));
      else missingIds.push(playerId);
    }
    if (missingIds.length === 0) return sessions;
    try {
      for (const user of await this.sdk.reqUserList(missingIds.map(toLong))) {
        this.sdk.recordSenderInfo(user);
        sessions.push(this.cvtUserToSession(user));
      }
    } catch (error) {
      // Show the players that are known, even if the others can't be loaded.
      ChatLog.log("loading the players of the conversations failed:", error);
      for (const playerId of missingIds) {
        const { userInfo } = this.sdk.getSenderInfoFromCache(playerId) ?? {};
        if (userInfo) sessions.push(this.cvtUserToSession(userInfo));
      }
    }
    return sessions;
  }

  cvtUserToSession(user: UserInfo) {
    return this.createSession(bus.FriendsMgr.transformUser(user));
  }

  private createSession(user: SessionUser): PrivateSession {
    return { key: "private", user, lastMsg: this.store.getLastMessage(Private, user.playerId) };
  }

  // Conversations on this device

  addLocalPrivateSession(session?: PrivateSession) {
    const playerId = session?.user.playerId;
    if (!session || !playerId || this.hasServerPrivateSession(playerId)) return;
    const channelId = this.tabs.getChannelId(Private, playerId);
    if (!this.sdk.isChannelInHistory(channelId)) void this.loadPastMessages(channelId, playerId);
    this._localSessionData = [
      session,
      ...this._localSessionData.filter(({ user }) => user.playerId !== playerId),
    ];
  }

  private async loadPastMessages(channelId: string, playerId: number) {
    await this.sdk.reqHistoryMsgByChannelId(PrivateChat, channelId).catch(() => {});
    if (this.store.getLastMessage(Private, playerId))
      Notifier.trigger(GameEventType.CHAT_PRIVATE_SESSION_SYNC);
  }

  getPrivateLocalSessions() {
    return this._localSessionData.filter(({ user }) => !this.hasServerPrivateSession(user.playerId));
  }

  deletePrivateLocalSession(playerId: number) {
    const remaining = this._localSessionData.filter(({ user }) => user.playerId !== playerId);
    if (remaining.length === this._localSessionData.length) return;
    this._localSessionData = remaining;
    Notifier.trigger(GameEventType.CHAT_PRIVATE_SESSION_SYNC);
  }

  clearLocalPrivateSessions() {
    this._localSessionData = [];
  }

  clear() {
    this.clearLocalPrivateSessions();
    this._currentPrivateSessions = undefined;
  }

  // One conversation

  async deletePrivateSession(playerId: number) {
    this.deletePrivateLocalSession(playerId);
    const channelId = this.tabs.getChannelId(Private, playerId);
    try {
      await this.sdk.reqExitChannel(PrivateChat, channelId);
    } catch (error) {
      return ChatLog.log("deleting the conversation failed:", error);
    }
    this.store.emptyChatData(channelId);
    this._currentPrivateSessions = this._currentPrivateSessions?.filter(
      ({ user }) => user.playerId !== playerId,
    );
    Notifier.trigger(GameEventType.CHAT_PRIVATE_SESSION_SYNC);
    Notifier.trigger(GameEventType.CHAT_PRIVATE_SESSION_DELETE, playerId);
    // Update the badge, because the unread messages of this conversation don't count any more.
    Notifier.trigger(GameEventType.CHAT_PRIVATE_RED_SYNC);
  }

  gotoPrivateChat(user?: SessionUser) {
    if (!user?.playerId) return;
    // Close the guild war's chat first, because closing it removes all conversations without messages.
    ViewFactory.closeWindow("chat_gvg_window");
    this.addLocalPrivateSession({ key: "private", user });
    const isOpen = ["chat_window", "guild_siege_chat_window"].some(
      (name) => ViewFactory.findWindow(name).length > 0,
    );
    if (isOpen) Notifier.trigger(GameEventType.CHAT_PRIVATE_SYNC, user.playerId);
    else openWindow("chat_window", { channelType: Private, receiverId: user.playerId });
  }

  /** Loads the messages before the oldest stored one. Rejects if there are none, or if the request fails. */
  async loadHistoryPrivateMessages(playerId: number) {
    try {
      await this.sdk.reqHistoryMsgByLastChatId(PrivateChat, this.tabs.getChannelId(Private, playerId));
      return true;
    } catch (error) {
      ChatLog.log("loading earlier messages failed:", error);
      throw error;
    }
  }

  // Unread messages

  isPrivateSessionRed(playerId: number) {
    return this.unread.getSessionUnreadMsgCnt(Private, playerId) > 0;
  }

  /**
   * Whether a conversation in the list has unread messages. Counts of deleted conversations are kept, but
   * don't light the badge.
   */
  isPrivateRed() {
    const shownSessions = this._currentPrivateSessions;
    return [...this.unread.getSessionUnreadMsgCntMap()].some(([channelId, count]) => {
      const playerId = this.sdk.changePrivateChannelIdToGameUserId(channelId);
      return (
        count > 0 &&
        playerId &&
        (!shownSessions || shownSessions.some(({ user }) => user.playerId === playerId))
      );
    });
  }

  onPrivateMessages(channelId: string, count: number) {
    this.unread.addToUnreadCount(channelId, count);
    Notifier.trigger(GameEventType.CHAT_UNREAD_SYNC);
    // Add new senders to the list. Otherwise their messages wouldn't light the badge.
    const playerId = this.sdk.changePrivateChannelIdToGameUserId(channelId);
    const shownSessions = this._currentPrivateSessions;
    if (shownSessions && !shownSessions.some(({ user }) => user.playerId === playerId))
      void this.getPrivateSessions();
  }
}
