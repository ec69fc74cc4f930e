import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Align } from "#engine/widgets/align";
import type { EditBox } from "#engine/widgets/edit_box";
import type { Label } from "#engine/widgets/label";
import type { ToggleContainer } from "#engine/widgets/toggle_container";
import type { NodeConfig } from "#scripts/client_core/binding/node_config";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import type { ChatUser } from "#scripts/commons/chat/chat_user";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { PopUp } from "#scripts/global/windows/pop_up";
import { type FriendListName, friendActions } from "./friend_item";
import { ChatMgr } from "./gamedata_chat";
import { FriendsMgr, UPDATE_SECONDS } from "./gamedata_friends";

const LIST_NAMES: readonly FriendListName[] = ["friends", "applies", "blocked", "found"];
const EMPTY_TEXTS = {
  friends: "i18n_31500003",
  applies: "i18n_31500004",
  blocked: "i18n_31500005",
  found: "i18n_31500006",
};
const NOT_FOUND_TEXT = "i18n_31500007";
/** Distance between the list and the lower edge if there is a search field. */
const LIST_BOTTOM_WITH_SEARCH = 146;
/** Distance between the list and the lower edge without a search field. */
const LIST_BOTTOM = 40;
const TABS_PATH = "window.tabs.kinds";

/** The player's friends, friend requests, blocked players, and a search for other players. */
@component("friends_window")
export class FriendsWindow extends PopUp {
  static readonly resPath = "prefab/hall/chat/friends_window";
  static readonly nodeConfig: NodeConfig = {
    editEvents: [{ node: "window.search.edit", key: "editingReturn", handler: "onClickFind" }],
  };

  @ncg({ path: TABS_PATH, type: "ToggleContainer" }) tabs: ToggleContainer;
  @ncg("window.tabs.redpoint") redpoint: Node;
  @ncg({ path: "window.board.area.list", type: "common_table_view" }) list: CommonTableView;
  @ncg({ path: "window.board", type: "Align" }) board: Align;
  @ncg("window.none") none: Node;
  @ncg("window.none.text:lab") noneText: Label;
  @ncg("window.search") search: Node;
  @ncg({ path: "window.search.edit", type: "EditBox" }) edit: EditBox;
  private found: ChatUser[] = [];
  private hasSearched = false;

  override onLoad() {
    super.onLoad();
    showBadge(this.redpoint, RedDotKey.FriendsApply);
    const { FRIENDS_LIST_SYNC, FRIENDS_APPLY_SYNC, BLACK_LIST_SYNC } = GameEventType;
    for (const event of [FRIENDS_LIST_SYNC, FRIENDS_APPLY_SYNC, BLACK_LIST_SYNC])
      Notifier.listen(event, this.refresh, this);
  }

  override onShow() {
    this.edit.notI18n$ = true;
    ChatMgr.connectChat();
    this.refresh();
    this.reloadLists();
    this.schedule(this.reloadLists, UPDATE_SECONDS);
  }

  /**
   * Reloads the friends and the friend requests, because other players go online and offline, and send
   * requests. Without a connection, the next login loads them.
   */
  private reloadLists() {
    for (const request of [FriendsMgr.loadFriends(), FriendsMgr.loadApplies()]) request.catch(() => {});
  }

  @ccg([1, 2, 3, 4].map((index) => ({ node: `${TABS_PATH}.Toggle${index}`, check: true })))
  onChoose() {
    this.refresh();
  }

  @ccg("window.search.find")
  async onClickFind() {
    const text = this.edit.text.trim();
    if (!text) return;
    try {
      this.found = await FriendsMgr.searchUser(text);
      this.hasSearched = true;
    } catch (error) {
      ChatMgr.checkErrCode(error as object);
    }
    if (this.isAlive) this.refresh();
  }

  private refresh() {
    const kind = LIST_NAMES[Math.max(0, this.tabs.index)];
    const users = this.getUsers(kind);
    this.search.active = kind === "found";
    this.board.bottom = kind === "found" ? LIST_BOTTOM_WITH_SEARCH : LIST_BOTTOM;
    this.board.updateAlignment();
    this.list.setParams(friendActions[kind]);
    this.list.createCellListByData(users, true);
    this.none.active = users.length === 0;
    this.noneText.text = kind === "found" && this.hasSearched ? NOT_FOUND_TEXT : EMPTY_TEXTS[kind];
  }

  private getUsers(kind: FriendListName): readonly ChatUser[] {
    const { friendsList, applyList, blackList } = FriendsMgr;
    // Sort the friends who are online first.
    const friends = [...friendsList].sort((a, b) => Number(b.isOnline) - Number(a.isOnline));
    return { friends, applies: applyList, blocked: blackList, found: this.found }[kind];
  }
}
