import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { emChatChannel } from "#scripts/commons/chat/im_models";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { setNameText } from "#scripts/global/widgets/name_text";
import type { MenuRecord } from "./chat_popup_menu";
import { type ChatScrollView, ScrollState } from "./chat_scroll_view";
import type { PrivateSession } from "./chat_sessions";
import type { ChatChange } from "./chat_store";
import { friendActions } from "./friend_item";
import { ChatMgr } from "./gamedata_chat";
import { FriendsMgr, UPDATE_SECONDS } from "./gamedata_friends";
import { updateMessageList } from "./message_list_update";

const { Private } = emChatChannel;
const EMPTY_TEXTS = { sessions: "i18n_31500002", friends: "i18n_31500003", talk: "i18n_31500001" };

/** The private tab: the list of conversations, friends to start a new one with, or one conversation. */
@component("chat_session_view")
export class ChatSessionView extends BaseView {
  static readonly resPath = "prefab/hall/chat/chat_session_view";

  @ncg({ path: "sessions", type: "common_table_view" }) sessions: CommonTableView;
  @ncg({ path: "friends", type: "common_table_view" }) friends: CommonTableView;
  @ncg("talk") talk: Node;
  @ncg("talk.with:lab") partnerLabel: Label;
  @ncg({ path: "talk.room.list", type: "chat_scroll_view" }) list: ChatScrollView;
  @ncg("none") none: Node;
  @ncg("none.text:lab") noneText: Label;
  private shownView: keyof typeof EMPTY_TEXTS = "sessions";
  private receiverId = 0;
  /** Whether earlier messages are loading, or have all been loaded. */
  private isLoading = false;

  override onLoad() {
    super.onLoad();
    this.friends.setParams(friendActions.friends);
    this.list.init(Private);
    this.list.setScrollStateListener((state) => {
      if (state === ScrollState.start) void this.loadEarlier();
    });
    const listen = Notifier.listen.bind(Notifier);
    listen(GameEventType.CHAT_PRIVATE_SESSION_SELECT, this.onSelect, this);
    listen(GameEventType.CHAT_TOGGLE_FRIENDS_SESSION, this.onToggleFriends, this);
    listen(GameEventType.CHAT_CURRENT_PRIVATE_SESSIONS_SYNC, this.showSessions, this);
    listen(GameEventType.CHAT_PRIVATE_SESSION_SYNC, this.loadSessions, this);
    listen(GameEventType.CHAT_PRIVATE_SESSION_DELETE, this.onDeleted, this);
    listen(GameEventType.FRIENDS_LIST_SYNC, this.showFriends, this);
    listen(GameEventType.CHAT_REFRESH, this.onRefresh, this);
    listen(GameEventType.CHAT_MESSAGE_POPUP_MENU, this.onMenu, this);
    this.schedule(this.reload, UPDATE_SECONDS);
  }

  override onEnable() {
    super.onEnable();
    if (this.shownView === "talk") this.openConversation(this.receiverId);
    else this.showView(this.shownView);
  }

  /** Whether a conversation is open. */
  isInSession() {
    return this.shownView === "talk";
  }

  private showView(view: keyof typeof EMPTY_TEXTS) {
    const wasFriendsView = this.shownView === "friends";
    this.shownView = view;
    this.sessions.node.active = view === "sessions";
    this.friends.node.active = view === "friends";
    this.talk.active = view === "talk";
    this.none.active = false;
    this.noneText.text = EMPTY_TEXTS[view];
    if (view === "sessions") this.loadSessions();
    if (view === "friends") this.showFriends();
    this.reload();
    if (wasFriendsView !== (view === "friends"))
      Notifier.trigger(GameEventType.ON_CHAT_FRIENDS_SESSION_TOGGLED, !wasFriendsView);
  }

  // The lists

  /** Reloads the visible list, because other players go online and offline. */
  private reload() {
    if (!this.node.activeInHierarchy) return;
    if (this.shownView === "sessions") void ChatMgr.getPrivateSessions(true);
    if (this.shownView === "friends") FriendsMgr.loadFriends().catch(() => {});
  }

  private loadSessions() {
    void ChatMgr.getPrivateSessions();
  }

  private showSessions() {
    if (this.shownView !== "sessions") return;
    const sessions = ChatMgr._currentPrivateSessions ?? [];
    this.sessions.createCellListByData(sessions, true);
    this.none.active = sessions.length === 0;
  }

  private showFriends() {
    if (this.shownView !== "friends") return;
    const { friendsList } = FriendsMgr;
    this.friends.createCellListByData(friendsList, true);
    this.none.active = friendsList.length === 0;
  }

  private onToggleFriends() {
    this.showView(this.shownView === "friends" ? "sessions" : "friends");
  }

  // One conversation

  private onSelect(playerId?: number) {
    if (playerId) this.openConversation(playerId);
    else this.showView("sessions");
  }

  private onDeleted(playerId: number) {
    if (this.shownView === "talk" && playerId === this.receiverId)
      Notifier.trigger(GameEventType.CHAT_PRIVATE_SESSION_SELECT);
  }

  private openConversation(playerId: number) {
    this.receiverId = playerId;
    this.isLoading = false;
    this.showView("talk");
    this.showPartner();
    this.list.setData(this.messages);
    this.markRead();
    // Load this conversation if it is empty, because the login only loads a limited number of messages for
    // all conversations together.
    if (this.none.active) void this.loadEarlier();
  }

  private get messages() {
    return ChatMgr.getChatData(Private, this.receiverId) ?? [];
  }

  private showPartner() {
    const isOpenSession = ({ user }: PrivateSession) => user.playerId === this.receiverId;
    const session = [...(ChatMgr._currentPrivateSessions ?? []), ...ChatMgr.getPrivateLocalSessions()].find(
      isOpenSession,
    );
    const name = session?.user.userName ?? FriendsMgr.getChatUserInfoFromId(this.receiverId)?.userName;
    if (session?.user.isSys) {
      this.partnerLabel.notI18n$ = false;
      this.partnerLabel.text = session.user.userName;
    } else setNameText(this.partnerLabel, name);
  }

  private markRead() {
    this.none.active = this.list.getItems().length === 0;
    if (ChatMgr.isPrivateSessionRed(this.receiverId))
      ChatMgr.setSessionUnreadMsgCnt(Private, this.receiverId, 0);
  }

  private onRefresh(change: ChatChange) {
    if (change.channelType !== Private || !this.node.activeInHierarchy) return;
    // Load once for all messages that arrive together, such as those of the last night.
    if (this.shownView === "sessions") return this.scheduleOnce(this.loadSessions);
    if (!this.isInSession() || change.channelId !== ChatMgr.getChannelId(Private, this.receiverId)) return;
    updateMessageList(this.list, change, this.messages);
    this.markRead();
  }

  private async loadEarlier() {
    const { receiverId } = this;
    const isKnown = ChatMgr.isChannelInHistory(ChatMgr.getChannelId(Private, receiverId));
    if (this.isLoading || !this.isInSession() || !isKnown) return;
    this.isLoading = true;
    const hasMore = await ChatMgr.loadHistoryPrivateMessages(receiverId).catch(() => false);
    // Ignore the result if another conversation was opened in the meantime.
    if (receiverId === this.receiverId) this.isLoading = !hasMore;
  }

  private onMenu(record?: MenuRecord) {
    if (this.node.activeInHierarchy && this.isInSession()) this.list.showMenu(record);
  }
}
