import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ActivityData } from "#scripts/game_data/activities/activity_data";
import { ButtonEventInterface } from "#scripts/game_data/button_event_behavior";
import { ConfigLoad } from "#scripts/game_data/config_load";
import { SystemLock } from "#scripts/game_data/systemLock";
import { ActivityType, REWARDTYPE } from "#scripts/global/definitions/game_enums";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { SystemTargetType } from "#scripts/global/definitions/system_target_type";
import { registerLoginPopup } from "#scripts/global/windows/login_popups";
import { openWindow } from "#scripts/global/windows/open_window";
import "#scripts/commons/shop/offer_switches";
import "./ad_free_settings";

/** Event during which rewards for ads are granted without an ad. */
export class _freeADsWeek extends ActivityData {
  override activityType = ActivityType.FREE_ADS_WEEK;
  private hasShownTip = false;

  override init() {
    super.init();
    Notifier.listen(GameEventType.GAME_PLAYER_INIT, this.onGamePlayerInit, this);
    Notifier.listen(GameEventType.FREE_ADS_WEEK, this.showTip, this);
    Notifier.listen(GameEventType.POP_WINDOW_START, this.collectWindow, this);
  }

  /** Also updates the flag that decides whether a reward needs an ad. */
  override isOpen() {
    const isOpen = Boolean(Number(SystemInfo.freeADsWeekOpen)) && this.isUnLock() && this.isTimeOpen();
    ButtonEventInterface.isFreeAdWeekOpen = isOpen;
    return isOpen;
  }

  onGamePlayerInit() {
    this.isOpen();
  }

  onActOpenStateChange() {
    Notifier.trigger(GameEventType.FREE_ADS_RECIEVE_CHANGE);
  }

  isPopWind() {
    return this.isOpen() && SystemLock.isUnlock(SystemTargetType.FreeADsWeek);
  }

  collectWindow() {
    registerLoginPopup(
      "FreeADsWeek",
      () => this.isPopWind(),
      () => openWindow("free_ad_week_window"),
    );
  }

  /** Explains once why no ad was shown. */
  showTip(placement: number) {
    const isVideo = ConfigLoad.ADSConfigData.getField(placement, "ADSModel") === REWARDTYPE.VIDEO;
    if (this.hasShownTip || !isVideo) return;
    this.hasShownTip = true;
    GF.showTip("i18n_13594");
  }
}

export const FreeADsWeekData = new _freeADsWeek();

bus.setModule("FreeADsWeekData", FreeADsWeekData);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    FreeADsWeekData: _freeADsWeek;
  }
}
