import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import type { emChatChannel } from "#scripts/commons/chat/im_models";
import { showTitle } from "#scripts/commons/ranks/player_title";
import { GameDataSocial, socialScene } from "#scripts/game_data/gamedata_social";
import { Const } from "#scripts/global/definitions/const2";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonHead } from "#scripts/global/widgets/common_head";
import { setNameText } from "#scripts/global/widgets/name_text";
import type { ChatProfile } from "#scripts/protocol/chat_profile";
import type { StoredMessage } from "../chat_kinds";
import { ChatMgr } from "../gamedata_chat";
import { FriendsMgr } from "../gamedata_friends";
import { ChatTypeBase, emChatType } from "./chaty_type_base";

const SYSTEM_TEXT = "i18n_12696";
const MAX_NAME_LENGTH = 16;
const DEFAULT_BUBBLE_ID = 11143000;
const AVATAR_SCALE = 0.8;
/** How much wider than the text the tappable area (`content`) and the bubble are. */
const TEXT_PADDING = { content: 40, bubble: 60 };

/**
 * A message with the avatar, name and title of its sender. In the channels of `showMessageTimeChannel`, the
 * time is shown above it, unless the previous message is recent.
 */
@component("chat_type_speak_base")
export class ChatTypeSpeakBase extends ChatTypeBase {
  @ncg("name") nameBtn: Node;
  @ncg("head") headBtn: Node;
  @ncg("head.head") headNode: Node;
  @ncg("name.name:lab") nameLab: Label;
  @ncg("name.guild:lab") guildLab: Label;
  @ncg({ path: "name.title", type: "Sprite" }) title: Sprite;
  @ncg({ path: "bg", type: "Sprite" }) bg: Sprite;
  @ncg("time:lab") timeLab: Label;
  chatType = emChatType.chat;
  isMe = false;
  showUserInfo = true;
  isShowBubble = true;
  /** Profile of the sender; undefined if it is unknown. */
  userData: ChatProfile | undefined = undefined;
  /** Vertical offset of the nodes below the time: minus the height of the time, or 0 if no time is shown. */
  _transitionY = 0;
  private initialPositions: readonly (readonly [node: Node, y: number])[] | undefined = undefined;

  override initData(channel: emChatChannel, before: StoredMessage | undefined, message: StoredMessage) {
    if (!this.node.isValid) return;
    this.userData = undefined;
    this.content = "";
    this.channel = channel;
    this.data = message;
    this.showTimeLine(this.showTime() ? this.getTimeStr(before, message) : undefined);
    this.setContent();
    if (this.showUserInfo) this.userData = FriendsMgr.getChatUserInfoFromId(this.senderId);
    this.showAvatar();
    this.showName();
    this.showBubble();
  }

  get senderId() {
    return Number(this.data.commonPart?.senderUserId ?? 0);
  }

  override setContent() {
    this.delContent(this.data.commonPart?.content ?? "");
  }

  showTime() {
    return SystemInfo.showMessageTimeChannel.includes(this.channel);
  }

  getTimeStr(before: StoredMessage | undefined, message: StoredMessage): string | undefined {
    return ChatMgr.getTimeStr(before, message);
  }

  private showTimeLine(text: string | undefined) {
    this.timeLab.node.active = Boolean(text);
    this.timeLab.text = text ?? "";
    this._transitionY = text ? -this.timeLab.node.height : 0;
    this.initialPositions ??= [this.headBtn, this.nameBtn, this.contentBg, this.contentNode].map(
      (node) => [node, node.y] as const,
    );
    for (const [node, y] of this.initialPositions) node.y = y + this._transitionY;
  }

  /** Shows the sender's avatar, if the profile is known. */
  private showAvatar() {
    const { profile } = this;
    this.headNode.active = profile !== undefined;
    if (!profile) return;
    const { userPic, userHeadFrame } = profile;
    CommonHead.createHead({
      parent: this.headNode,
      url: userPic,
      urlFrame: userHeadFrame,
      scale: AVATAR_SCALE,
      clickCb: () => this.onClickHead(),
    });
  }

  private get profile() {
    return this.chatType === emChatType.sys ? ChatMgr.getSysUser() : this.userData;
  }

  private showName() {
    if (this.chatType === emChatType.sys) {
      this.nameLab.notI18n$ = false;
      this.nameLab.text = SYSTEM_TEXT;
    } else setNameText(this.nameLab, this.userData?.userName, MAX_NAME_LENGTH);
    this.guildLab.text = "";
    this.title.node.active = showTitle(this.title, this.userData?.title);
  }

  private showBubble() {
    if (this.isShowBubble)
      GF.setTexture(this.bg, `${Const.DecoratePath}${this.userData?.bubble || DEFAULT_BUBBLE_ID}`);
  }

  override adjustWidth() {
    const width = this.textWidth;
    this.contentLab.alignX = this.isOneLine && this.isMe ? "right" : "left";
    this.contentNode.width = width + TEXT_PADDING.content;
    this.contentBg.width = width + TEXT_PADDING.bubble;
  }

  override addExtraH() {
    this.node.height -= this._transitionY;
  }

  @ccg("name")
  onClickName() {
    if (this.userData) core.Device.setClipboardData({ data: this.userData.userName });
  }

  onClickHead() {
    if (this.senderId && this.chatType !== emChatType.sys)
      GameDataSocial.openSocialWindow({ playerId: this.senderId, scene: socialScene.chat });
  }
}
