import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ServerTime } from "#scripts/client_core/time/server_time";
import {
  TIME_ONE_DAY_MSEC,
  TIME_ONE_HOUR_MSEC,
  TIME_ONE_MIN_MSEC,
} from "#scripts/client_core/time/time_const";
import type { ChatUser } from "#scripts/commons/chat/chat_user";
import { getShownTitle, showTitle } from "#scripts/commons/ranks/player_title";
import { GameDataSocial, socialScene } from "#scripts/game_data/gamedata_social";
import { Util } from "#scripts/global/definitions/util";
import { CommonHead } from "#scripts/global/widgets/common_head";
import { setNameText } from "#scripts/global/widgets/name_text";
import { FriendsMgr } from "./gamedata_friends";

const MAX_NAME_LENGTH = 16;
const AVATAR_SCALE = 0.86;
const ONLINE_TEXT = "i18n_641";
const LONG_AGO_TEXT = "i18n_12097(1)";
const ONLINE_COLORS = { online: "#27FF4B", away: "#b0b0b0" };

const MONTH_MS = 30 * TIME_ONE_DAY_MSEC;

/** Profile of another player in a friends list. `FriendItem` adds the buttons. */
@component("friends_item_view")
export class FriendsItemView extends BaseComponent {
  @ncg("content.head") head: Node;
  @ncg({ path: "content.info.title", type: "Sprite" }) title: Sprite;
  @ncg("content.info.name.name:lab") nameLabel: Label;
  @ncg("content.info.extra.fp.fp:lab") powerLabel: Label;
  @ncg("content.info.extra.tmp:lab") statusLabel: Label;
  private user: ChatUser | undefined = undefined;

  /**
   * Text that says how long ago a player was online, or a message was sent. `online` is the text for the last
   * minute.
   */
  static getStatusStr(lastOnline: number | undefined, online = ONLINE_TEXT) {
    if (!lastOnline || lastOnline <= 0) return LONG_AGO_TEXT;
    if (FriendsMgr.isOnline(lastOnline)) return online;
    const away = ServerTime.getServerTimeMS() - lastOnline;
    if (away < TIME_ONE_HOUR_MSEC) return `${Math.floor(away / TIME_ONE_MIN_MSEC)}i18n_12051`;
    if (away < TIME_ONE_DAY_MSEC) return `${Math.floor(away / TIME_ONE_HOUR_MSEC)}i18n_12052`;
    return away < MONTH_MS ? `${Math.floor(away / TIME_ONE_DAY_MSEC)}i18n_12053` : LONG_AGO_TEXT;
  }

  override onLoad() {
    super.onLoad();
    this.node.name = "friends_item_view";
    this.setLabNotI18n();
    this.draw();
  }

  initData(entry: ChatUser) {
    if (!this.node.isValid) return;
    this.user = entry;
    this.draw();
  }

  setLabNotI18n(isRaw = true) {
    this.powerLabel.notI18n$ = isRaw;
  }

  @ccg("content.info")
  onClickInfo() {
    if (this.user) GameDataSocial.openSocialWindow({ playerId: this.user.playerId, scene: socialScene.chat });
  }

  private draw() {
    const { user } = this;
    if (!user) return;
    setNameText(this.nameLabel, user.userName, MAX_NAME_LENGTH);
    this.powerLabel.text = Util.formatNumber(user.fp ?? 0);
    this.title.node.active = showTitle(this.title, getShownTitle(user));
    CommonHead.createHead({
      parent: this.head,
      url: user.userPic,
      urlFrame: user.userHeadFrame || user.usingAvatar,
      scale: AVATAR_SCALE,
      clickCb: this.safeCall(() => this.onClickInfo()),
    });
    this.statusLabel.text = FriendsItemView.getStatusStr(user.lastOnline);
    this.statusLabel.color = user.isOnline ? ONLINE_COLORS.online : ONLINE_COLORS.away;
  }
}
