import { clock } from "#engine/clock";
import { component } from "#engine/component";
import { type Node, NodeEvent } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseView } from "#scripts/client_core/screens/base_view";
import { I18N } from "#scripts/client_core/texts/i18n";
import { emChatChannel, getMessageTime } from "#scripts/commons/chat/im_models";
import { GameDataSocial, socialScene } from "#scripts/game_data/gamedata_social";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { CommonHead } from "#scripts/global/widgets/common_head";
import { setNameText } from "#scripts/global/widgets/name_text";
import { confirmThen } from "#scripts/global/windows/confirm_then";
import { readCallForHelp, readShare } from "#scripts/protocol/chat_contents";
import { chatMsgKey, type StoredMessage } from "./chat_kinds";
import type { PrivateSession } from "./chat_sessions";
import { FriendsItemView } from "./friends_item_view";
import { ChatMgr } from "./gamedata_chat";

const { Private } = emChatChannel;
const MAX_NAME_LENGTH = 16;
const AVATAR_SCALE = 0.86;
const ONLINE_COLORS = { online: "#65FAA1", away: "#b0b0b0" };
const JUST_NOW_TEXT = "i18n_643";
const LONG_PRESS_SECONDS = 0.6;
/** Maximum distance that a touch can move and still count as a tap or a long press. */
const MAX_PRESS_MOVE = 5;

/** A private conversation in the list, with the other player and the last message. */
@component("chat_session_item_view")
export class ChatSessionItemView extends BaseView {
  @ncg("content.head") headNode: Node;
  @ncg("content.info.name:lab") nameLab: Label;
  @ncg("content.info.status:lab") statusLab: Label;
  @ncg("content.info.msg:lab") msgLab: Label;
  @ncg("content.right.tmp:lab") tmpLab: Label;
  @ncg("content.right.count:lab") countLab: Label;
  @ncg("content.right.icon") chatIcon: Node;
  @ncg("bg") pressNode: Node;
  readonly viewName = "chat_session_item_view";
  readonly _contentMaxLength = 11;
  data: PrivateSession | undefined = undefined;
  /**
   * Time when the touch began, in milliseconds. 0 if the row isn't touched, or if the touch can no longer
   * become a tap or a long press.
   */
  private touchStartTime = 0;
  private touchStartX = 0;
  private touchStartY = 0;

  override onLoad() {
    super.onLoad();
    this.node.name = this.viewName;
    this.msgLab.notI18n$ = true;
    const { touchStart, touchMove, touchEnd, touchCancel } = NodeEvent;
    this.pressNode.on(touchStart, this.onPress, this);
    this.pressNode.on(touchMove, this.onMove, this);
    this.pressNode.on(touchEnd, this.onRelease, this);
    this.pressNode.on(touchCancel, this.endPress, this);
  }

  override onDestroy() {
    super.onDestroy();
    this.pressNode.offOwner(this);
  }

  updateView(index: number, session: PrivateSession) {
    this.initData(index, session);
  }

  initData(_index: unknown, session: PrivateSession | undefined) {
    this.data = session;
    if (!this.node.isValid || !session) return;
    const { user, lastMsg } = session;
    this.statusLab.node.active = !user.isSys;
    this.statusLab.text = FriendsItemView.getStatusStr(user.lastOnline);
    this.statusLab.color = user.isOnline ? ONLINE_COLORS.online : ONLINE_COLORS.away;
    if (user.isSys) {
      this.nameLab.notI18n$ = false;
      this.nameLab.text = user.userName;
    } else setNameText(this.nameLab, user.userName, MAX_NAME_LENGTH);
    CommonHead.createHead({
      parent: this.headNode,
      url: user.userPic,
      urlFrame: user.usingAvatar,
      scale: AVATAR_SCALE,
      clickCb: () => this.onClickHead(),
    });
    this.showLastMessage(lastMsg);
    this.showUnreadCount();
  }

  private showLastMessage(message: StoredMessage | undefined) {
    for (const { node } of [this.msgLab, this.tmpLab]) node.active = message !== undefined;
    this.chatIcon.active = message === undefined;
    if (!message) return;
    this.msgLab.text = this.getSummary(message);
    this.tmpLab.text = FriendsItemView.getStatusStr(getMessageTime(message), JUST_NOW_TEXT);
  }

  private getSummary({ key, commonPart }: StoredMessage) {
    const content = commonPart?.content ?? "";
    if (key === chatMsgKey.share_my || key === chatMsgKey.share_other) {
      const notice = ChatMgr.getChatShareCfg(readShare(content)?.shareItemId ?? "");
      if (notice) return I18N.getCfgString(notice.Desc);
    }
    const isCallForHelp = key === chatMsgKey.bbqsos_my || key === chatMsgKey.bbqsos_other;
    const text = (isCallForHelp && readCallForHelp(content)?.content) || content;
    return text.vk_cut(this._contentMaxLength, "...");
  }

  private showUnreadCount() {
    const count = this.data ? ChatMgr.getSessionUnreadMsgCnt(Private, this.data.user.playerId) : 0;
    this.countLab.node.active = count > 0;
    this.countLab.text = `【 ${count} 】`;
  }

  private onClickHead() {
    const { user } = this.data ?? {};
    if (user && !user.isSys)
      GameDataSocial.openSocialWindow({ playerId: user.playerId, scene: socialScene.chat });
  }

  @ccg("content.right.icon")
  onClickItem() {
    if (!this.data) return;
    this.countLab.node.active = false;
    Notifier.trigger(GameEventType.CHAT_PRIVATE_SESSION_SELECT, this.data.user.playerId);
  }

  onLongPress() {
    const { user } = this.data ?? {};
    if (user) confirmThen("i18n_12490", () => ChatMgr.deletePrivateSession(user.playerId));
  }

  // Touch

  private onPress({ touch }: TouchEvent) {
    this.touchStartTime = clock.now();
    this.touchStartX = touch.x;
    this.touchStartY = touch.y;
    this.scheduleOnce(this.onLongPressTimeout, LONG_PRESS_SECONDS);
  }

  private onMove({ touch }: TouchEvent) {
    const distance = Math.max(Math.abs(touch.x - this.touchStartX), Math.abs(touch.y - this.touchStartY));
    if (distance > MAX_PRESS_MOVE) this.endPress();
  }

  private onRelease() {
    const isTap = this.touchStartTime > 0;
    this.endPress();
    if (isTap) this.onClickItem();
  }

  private onLongPressTimeout() {
    if (this.touchStartTime === 0) return;
    this.endPress();
    this.onLongPress();
  }

  private endPress() {
    this.touchStartTime = 0;
    this.unschedule(this.onLongPressTimeout);
  }
}
