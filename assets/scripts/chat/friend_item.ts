import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import type { ChatUser } from "#scripts/commons/chat/chat_user";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { confirmThen } from "#scripts/global/windows/confirm_then";
import { runExclusively } from "#scripts/protocol/run_exclusively";
import type { FriendsItemView } from "./friends_item_view";
import { ChatMgr } from "./gamedata_chat";
import { FriendsMgr } from "./gamedata_friends";

/** Actions for the players in each list. */
export const friendActions = {
  friends: ["chat", "remove"],
  applies: ["accept", "refuse"],
  blocked: ["unblock"],
  found: ["add"],
} as const;

export type FriendListName = keyof typeof friendActions;

/**
 * Actions that remove the player from the list without asking for confirmation. The next player then takes
 * their row, so these buttons ignore a second quick tap.
 */
const REMOVING_ACTIONS: readonly string[] = ["accept", "refuse", "unblock"];

const CONFIRM_TEXT = "i18n_31500010";

/** A player in one of the friends lists, with the buttons for that list. */
@component("friend_item")
export class FriendItem extends CommonTableCell {
  @ncg({ path: "friends_item_view", type: "friends_item_view" }) person: FriendsItemView;
  @ncg("actions") actions: Node;
  private user: ChatUser;

  override updateView(_index: number, user: ChatUser, list: CommonTableView) {
    this.user = user;
    this.person.initData(user);
    const shownActions = list.getParams() as readonly string[];
    const { playerId } = user;
    const isKnown = FriendsMgr.isMyFriend(playerId) || FriendsMgr.isWaiting(playerId);
    for (const button of this.actions.children) {
      button.active = shownActions.includes(button.name) && !(button.name === "add" && isKnown);
      if (REMOVING_ACTIONS.includes(button.name))
        (button.getComponent("Button") as Button).actionKey = playerId;
    }
  }

  @ccg("actions.chat")
  onClickChat() {
    ChatMgr.gotoPrivateChat(this.user);
  }

  @ccg({ node: "actions.add", optional: true })
  onClickAdd() {
    const { playerId } = this.user;
    if (FriendsMgr.isInBlack(playerId)) return GF.showTip("i18n_12200");
    this.showErrors(FriendsMgr.addFriend(playerId));
  }

  @ccg({ node: "actions.accept", optional: true })
  onClickAccept() {
    const { playerId } = this.user;
    // Ignore a second tap, which would only cause an error. The player stays in the list until the server
    // responds.
    this.showErrors(runExclusively(`accept ${playerId}`, () => FriendsMgr.answerApply(playerId, true)));
  }

  @ccg({ node: "actions.refuse", optional: true })
  onClickRefuse() {
    this.showErrors(FriendsMgr.answerApply(this.user.playerId, false));
  }

  @ccg({ node: "actions.unblock", optional: true })
  onClickUnblock() {
    this.showErrors(FriendsMgr.removeFromBlackList(this.user.playerId));
  }

  @ccg({ node: "actions.remove", optional: true })
  onClickRemove() {
    const { playerId } = this.user;
    confirmThen(CONFIRM_TEXT, () => this.showErrors(FriendsMgr.deleteFriend(playerId)));
  }

  private showErrors(request: Promise<unknown>) {
    request.catch((error) => ChatMgr.checkErrCode(error));
  }
}
