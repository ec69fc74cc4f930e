import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { showBadge } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { GameDataMain } from "#scripts/game_data/gamedata_main";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { CommonHead } from "#scripts/global/widgets/common_head";
import { setNameText } from "#scripts/global/widgets/name_text";
import { openWindow } from "#scripts/global/windows/open_window";

/** Width and height of the name beside two currencies, for one line. */
const NAME_SIZE_TWO_CURRENCIES = [280, 40];
/** Width and height of the name beside three currencies, for two short lines. */
const NAME_SIZE_THREE_CURRENCIES = [134, 60];

/** Returns the number of an avatar frame, or undefined if there is none. */
const parseFrameId = (frame: unknown) => Number(frame) || undefined;

/** The player's avatar in the upper left corner, which opens the menu. */
@component("hall_top_view")
export class HallTopView extends BaseComponent {
  @ncg("head") headNode: Node;
  @ncg("head.head") headParent: Node;
  @ncg("head.redpoint") redpoint: Node;
  @ncg({ path: "head.vip_di", type: "Sprite" }) vipBackground: Sprite;
  @ncg({ path: "head.vip_di.level", type: "Label" }) vipLevelLabel: Label;
  @ncg("name:lab") nameLabel: Label;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.HIDE_HEAD, this.onHideHead, this);
    Notifier.listen(GameEventType.UPDATE_USER_HEAD, this.updateHead, this);
    Notifier.listen(GameEventType.GAME_DATA_PERSIST, this.updateVip, this);
    Notifier.listen(GameEventType.VIP_DATA_USER, this.updateVip, this);
    showBadge(this.redpoint, RedDotKey.Head);
    if (!UserInfo.userInfoScopeState && !UserInfo.isAuthorizeClicked) GF.addAuthorizeComp(this.headNode, {});
    this.updateHead();
    this.updateVip();
  }

  @ccg("head.btn")
  clickHead() {
    if (!GameDataMain.checkForbidJumpFightType()) openWindow("hall_menu_window");
  }

  private onHideHead(isHidden: boolean) {
    this.node.active = !isHidden;
  }

  private updateHead() {
    const { avatarUrl, userHeadFrame, userName } = UserInfo;
    const { node } = this.nameLabel;
    const left = node.x - node.width / 2;
    const [width, height] = UserInfo.showTokenPay ? NAME_SIZE_THREE_CURRENCIES : NAME_SIZE_TWO_CURRENCIES;
    node.setSize(width, height);
    node.x = left + node.width / 2;
    setNameText(this.nameLabel, userName);
    const scale = this.headParent.width / 100;
    CommonHead.createHead({
      url: avatarUrl,
      urlFrame: parseFrameId(userHeadFrame),
      parent: this.headParent,
      scale,
    });
  }

  private updateVip() {
    const level = getFeature("VipData").getCurShowVipLevel();
    this.vipBackground.node.active = level > 0;
    if (level <= 0) return;
    GF.setTexture(this.vipBackground, getFeature("VipData").getVipHeadDi(level));
    this.vipLevelLabel.text = `VIP${level}`;
  }
}
