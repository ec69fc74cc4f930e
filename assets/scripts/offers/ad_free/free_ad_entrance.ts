import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { obs } from "#scripts/client_core/binding/obs_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { isGuiding } from "#scripts/commons/guide/is_guiding";
import { GameDataPopWinds } from "#scripts/commons/hall/gamedata_pop_winds";
import { FightEventType } from "#scripts/fight/fight_events";
import { ButtonEventInterface } from "#scripts/game_data/button_event_behavior";
import { GameDataPlayer } from "#scripts/game_data/gamedata_player";
import { SystemLock } from "#scripts/game_data/systemLock";
import { WelfaresWindowPageIdx } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { openWindow } from "#scripts/global/windows/open_window";
import { GameDataWelfares } from "../welfare/gamedata_welfares";

/** Seconds until the offer opens automatically after its icon first appears. */
const OFFER_DELAY_SECONDS = 1;

const hasWatchedAd = () => {
  const { Level, Count } = GameDataPlayer.getGamePlayer().BlessMgr.Vip;
  return Level > 0 || Count > 0;
};
/** Whether a privilege card is sold instead of the ad-free card. */
const isCardMode = () => SystemInfo.ADPrivilege > -1;
const isCardOnSale = () => GameDataWelfares.canShowEntrance() && GameDataWelfares.isCanOpenPrivilegeCard();

/**
 * Hall icon of the ad-free card, which appears after the player's first ad. If a privilege card is sold
 * instead, the icon appears as soon as that card is on sale.
 */
@component("free_ad_entrance")
export class FreeAdEntrance extends BaseComponent {
  @ncg({ path: "inner:but", type: "Node" }) @obs(SystemInfo, "showAd") icon: Node;
  private hasJustWatchedAd = false;

  init() {
    if (!SystemInfo.showShop) return this.hideNode();
    if (isCardMode()) return this.showPrivilegeCard();
    if (ButtonEventInterface.bActivitedFreeAD()) return this.hideNode();
    Notifier.listen(GameEventType.BUY_FREE_AD, this.hideNode, this);
    // Also check the record: the window that reports the purchase may be closed before the purchase arrives.
    Notifier.listen(GameEventType.GAME_DATA_SHOP, this.checkPrivilege, this);
    this.showOrWait(hasWatchedAd() && SystemLock.isUnlock(SystemTargetType.ADS_WIPE_ICON));
  }

  showPrivilegeCard() {
    if (ButtonEventInterface.bActivitedFreeAD()) return this.hideNode();
    Notifier.listen(GameEventType.PRIVILEGE_UPDATE, this.checkPrivilege, this);
    this.showOrWait(isCardOnSale());
  }

  checkPrivilege() {
    if (ButtonEventInterface.bActivitedFreeAD()) this.hideNode();
  }

  hideNode() {
    this.stopWaiting();
    this.node.active = false;
  }

  showIcon() {
    const isOffered = !isCardMode() || isCardOnSale();
    const isDue = SystemInfo.showAd && SystemLock.isUnlock(SystemTargetType.ADS_WIPE_ICON);
    if (!this.hasJustWatchedAd && !hasWatchedAd()) return;
    if (!isOffered || !isDue || ButtonEventInterface.bActivitedFreeAD()) return;
    this.stopWaiting();
    this.node.active = true;
    this.scheduleOnce(() => {
      if (!isGuiding()) GameDataPopWinds.queueOffer(() => this.isAlive && this.onClickBtn());
    }, OFFER_DELAY_SECONDS);
  }

  @ccg("inner:but")
  onClickBtn() {
    const cards = { pIdx: WelfaresWindowPageIdx.PrivilegeCard, extra: { jumpData: { pIdx: 1 } } };
    if (isCardMode()) openWindow("welfares_main_window", { jumpData: cards });
    else if (!ButtonEventInterface.bActivitedFreeAD()) openWindow("free_ad_window");
  }

  /** Shows the icon after the player's first ad, although the record doesn't count that ad yet. */
  private onFirstAd() {
    this.hasJustWatchedAd = true;
    this.showIcon();
  }

  private showOrWait(isShown: boolean) {
    // The icon is always gray, although it can be tapped.
    GF.setNodeGray(this.icon, true);
    this.node.active = isShown && Boolean(SystemInfo.showAd);
    if (this.node.active) return;
    Notifier.listen(GameEventType.SHOW_FREE_AD, this.onFirstAd, this);
    Notifier.listen(FightEventType.BEGIN, this.showIcon, this);
  }

  private stopWaiting() {
    Notifier.ignore(GameEventType.SHOW_FREE_AD, this.onFirstAd, this);
    Notifier.ignore(FightEventType.BEGIN, this.showIcon, this);
  }
}
