import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Sprite } from "#engine/widgets/sprite";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { RedDotComp } from "#scripts/commons/badges/red_dot_comp";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import type { RedDotState } from "#scripts/commons/badges/red_dot_node";
import { RedDotSystem } from "#scripts/commons/badges/red_dot_system";
import { GameDataPopWinds } from "#scripts/commons/hall/gamedata_pop_winds";
import { gamedata_first_multi_recharge } from "#scripts/commons/shop/gamedata_first_multi_recharge";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { openWindow } from "#scripts/global/windows/open_window";
import { AppConst } from "#scripts/protocol/app_const";
import { DidezaMultiGift } from "./dideza_multi_gift";
import gamedata_first_recharge from "./gamedata_first_recharge";

const BADGE_KEY = RedDotKey.MultiCanGetAndNewTog;

const iconPaths = {
  first: "images/icon/first_recharge",
  afterSecondTier: "images/icon/recharge",
  gift: "images/icon/push_gift",
};

/** Hall icon of the offer for first-time buyers. Which offer it is depends on the player. */
@component("FirstRechargeEntrance")
export class FirstRechargeEntrance extends BaseComponent {
  @ncg("inner:but.icon:spr") icon: Sprite;
  @ncg("inner:but.redpoint") redpoint: Node;

  init() {
    Notifier.listen(GameEventType.FIRST_RECHARGE_ENTRANCE, this.updateView, this);
    Notifier.listen(GameEventType.GAME_DATA_SHOP, this.updateView, this);
    Notifier.listen(GameEventType.GAME_FIGHT_END, this.checkPop, this);
    RedDotSystem.getInstance().follow(BADGE_KEY, this.redState, this);
    this.updateView();
  }

  updateView() {
    this.node.active = isOffered();
    this.updateIcon();
  }

  updateIcon() {
    if (!this.node.active) return;
    const { first, afterSecondTier, gift } = iconPaths;
    const offer = gamedata_first_multi_recharge.isShowVadadavevIcon() ? afterSecondTier : first;
    GF.setTexture(this.icon, DidezaMultiGift.isOpen() ? gift : offer);
  }

  /** After a victory that has unlocked a tier of the first recharge, offers this tier. */
  checkPop(reason: number, { ID }: { ID: number }) {
    const tiers = gamedata_first_multi_recharge;
    if (reason !== AppConst.EndReason.Win || !tiers.canShowEntrance()) return;
    if (tiers.checkPopWindow(ID, true)) GameDataPopWinds.queueOffer(tiers.showPopup);
  }

  redState(state: RedDotState) {
    GF.addScriptComponent(this.redpoint, RedDotComp).setState(state);
    this.updateView();
  }

  @ccg("inner:but")
  onClickBtn() {
    if (DidezaMultiGift.isOpen()) openWindow("dideza_multi_gift_window");
    else if (gamedata_first_multi_recharge.isMultiRechargeOpen()) gamedata_first_multi_recharge.popWindow();
    else gamedata_first_recharge.popWindow();
  }
}

function isOffered() {
  if (!SystemInfo.showShop) return false;
  if (DidezaMultiGift.isFinishedTwoFirstRecharge()) return DidezaMultiGift.isOpen();
  const tiers = gamedata_first_multi_recharge;
  return tiers.isMultiRechargeOpen() ? tiers.canShowEntrance() : gamedata_first_recharge.canShowEntrance();
}
