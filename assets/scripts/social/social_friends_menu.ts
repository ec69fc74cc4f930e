import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ViewFactory } from "#scripts/client_core/screens/view_factory";
import type { ChatUser } from "#scripts/commons/chat/chat_user";
import { socialScene } from "#scripts/game_data/gamedata_social";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { confirmThen } from "#scripts/global/windows/confirm_then";

const FAILED_TEXT = "i18n_11210";
/** Cards opened from these rankings don't show the menu. */
const RANKINGS_WITHOUT_MENU: readonly (socialScene | undefined)[] = [
  socialScene.runChampion,
  socialScene.mineChampion,
];

/** Actions for the player on the card: add as a friend, block, or chat. */
@component("social_friends_menu")
export class SocialFriendsMenuView extends BaseComponent {
  @ncg("black") blacklistButton: Node;
  @ncg("black.black:lab") blacklistLabel: Label;
  @ncg("report") reportButton: Node;
  @ncg({ path: "add", type: "Button" }) addButton: Button;
  @ncg("add.add:lab") addLabel: Label;
  @ncg({ path: "add.disc.icon", type: "Sprite" }) addIcon: Sprite;
  private playerId = 0;
  private user: ChatUser | undefined = undefined;

  override onLoad() {
    super.onLoad();
    this.reportButton.active = false;
    Notifier.listen(GameEventType.FRIENDS_LIST_SYNC, this.updateLabels, this);
    Notifier.listen(GameEventType.BLACK_LIST_SYNC, this.updateLabels, this);
  }

  async setData(playerId: number, scene?: socialScene) {
    this.node.active = false;
    this.playerId = playerId;
    this.user = undefined;
    if (RANKINGS_WITHOUT_MENU.includes(scene) || getFeature("ChatMgr").isSelf(playerId)) return;
    const found = await getFeature("FriendsMgr")
      .searchUser(String(playerId))
      .catch(() => []);
    // Ignore the response if the card shows another player by now.
    if (!this.isAlive || playerId !== this.playerId) return;
    this.user = found.find((user) => user.playerId === playerId);
    this.node.active = this.user !== undefined;
    this.updateLabels();
  }

  @ccg("black")
  _onBlackClick() {
    const { playerId } = this;
    if (getFeature("FriendsMgr").isInBlack(playerId))
      return this.updateAfter(getFeature("FriendsMgr").removeFromBlackList(playerId));
    confirmThen("i18n_12055", () => this.updateAfter(getFeature("FriendsMgr").addToBlackList(playerId)));
  }

  @ccg("add")
  _onAddClick() {
    const { playerId } = this;
    if (getFeature("FriendsMgr").isMyFriend(playerId))
      return this.updateAfter(getFeature("FriendsMgr").deleteFriend(playerId));
    if (getFeature("FriendsMgr").isWaiting(playerId)) return;
    if (getFeature("FriendsMgr").isInBlack(playerId)) return GF.showTip("i18n_12200");
    getFeature("FriendsMgr")
      .addFriend(playerId)
      .then(
        () => this.updateLabels(),
        () => {},
      );
  }

  @ccg("chat")
  _onChatClick() {
    const { user } = this;
    for (const name of ["social_personal_window", "social_personal_v2_window"] as const)
      ViewFactory.closeWindow(name);
    getFeature("ChatMgr").gotoPrivateChat(user);
  }

  private updateAfter(work: Promise<unknown>) {
    work.then(
      () => this.updateLabels(),
      () => GF.showTip(FAILED_TEXT),
    );
  }

  private updateLabels() {
    if (!this.isAlive) return;
    const { playerId } = this;
    this.blacklistLabel.text = getFeature("FriendsMgr").isInBlack(playerId) ? "i18n_12037" : "i18n_12036";
    const statusText = getFeature("FriendsMgr").isWaiting(playerId) ? "i18n_648" : "i18n_12021";
    const isFriend = getFeature("FriendsMgr").isMyFriend(playerId);
    this.addLabel.text = isFriend ? "i18n_12040" : statusText;
    this.addButton.actionKey = isFriend;
    GF.setTexture(this.addIcon, `images/icon/${isFriend ? "remove" : "add"}_friend`);
  }
}
