import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getFeature } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { UserInfo } from "#scripts/client_core/phone/user_info";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { showBadges } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { GameDataRankList } from "#scripts/commons/ranks/gamedata_rank_list";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openNamedWindow, openWindow } from "#scripts/global/windows/open_window";

/** Whether the card album is enabled. The setting is declared by the card feature. */
const hasCardAlbum = () => Number((SystemInfo as { collectCard?: unknown }).collectCard) > 0;

const BUTTONS_PATH = "windowNode.content.btn";

/** Menu with settings, mail, rankings, friends, cards and power saving. */
@component("hall_menu_window")
export class HallMenuWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/menu/hall_menu_window";

  override mask = 180;
  override animType = AnimationType.Scale;
  override clickHide = true;
  override autoRelease = false;
  override coverFight = false;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg(`${BUTTONS_PATH}.setting`) setting: Node;
  @ncg(`${BUTTONS_PATH}.mail`) mail: Node;
  @ncg(`${BUTTONS_PATH}.ranking`) ranking: Node;
  @ncg(`${BUTTONS_PATH}.friends`) friends: Node;
  @ncg(`${BUTTONS_PATH}.card`) card: Node;
  @ncg(`${BUTTONS_PATH}.power`) power: Node;

  override onLoad() {
    super.onLoad();
    const getBadge = (button: Node) => button.find("redpoint") as Node;
    showBadges({
      [RedDotKey.Setting]: getBadge(this.setting),
      [RedDotKey.Mail]: getBadge(this.mail),
      [RedDotKey.Friends]: getBadge(this.friends),
    });
    // Redraw when something is unlocked, because the main line continues behind the menu.
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.onShow, this);
  }

  override onShow() {
    this.ranking.active = GameDataRankList.canShow();
    this.friends.active = getFeature("ChatMgr").getSystemUnlock();
    // Only some builds have the album.
    this.card.active = GF.hasScreen("card_main_window") && hasCardAlbum();
  }

  @ccg(`${BUTTONS_PATH}.setting`)
  clickSetting() {
    const service = getFeature("gamedata_vip");
    if (service.isOpen() && service.isVip) {
      core.Storage.setItem(`vip_first_red_${UserInfo.userId}`, 0);
      Notifier.trigger(GameEventType.VIP_CHANGE);
    }
    openWindow("set_up_window");
  }

  @ccg(`${BUTTONS_PATH}.mail`)
  clickMail() {
    openWindow("mail_window");
  }

  @ccg(`${BUTTONS_PATH}.ranking`)
  onClickRanking() {
    GameDataRankList.showWindow();
  }

  @ccg(`${BUTTONS_PATH}.friends`)
  clickFriends() {
    openWindow("friends_window");
  }

  @ccg(`${BUTTONS_PATH}.card`)
  clickCard() {
    openNamedWindow("card_main_window");
  }

  /** Opens power saving, which is only possible in the main line. Otherwise the menu stays open. */
  @ccg(`${BUTTONS_PATH}.power`)
  clickPower() {
    if (getFeature("power_saving_control").openWindow()) this.close();
  }

  @ccg("windowNode.content.menu.close")
  onClickClose() {
    this.close();
  }
}
