import { type EventName, regEvent } from "#scripts/client_core/events/event";
import { regSysConfig } from "#scripts/client_core/settings/system_info";

/* Settings that features check before showing an offer of the shop. This file loads before the offers. */

@regSysConfig("PushGiftManager")
class PushGiftSettings {
  /** Whether anything in the game is for sale: 1 or 0. */
  showShop = 1;
}

@regSysConfig("GameDataPrivilegeCards")
class PrivilegeCardSettings {
  /** ID of the card whose owners get the rewards of ads without watching them; -1 for none. */
  ADPrivilege = -1;
}

@regEvent("freeADsWeekData")
class FreeAdsEvents {
  /** The week without ads has started or ended, which changes the ad buttons. */
  FREE_ADS_RECIEVE_CHANGE: EventName;
  /** A reward was claimed at an ad placement during the week without ads. */
  FREE_ADS_WEEK: EventName<[placement: number]>;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends PushGiftSettings, PrivilegeCardSettings {}
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends FreeAdsEvents {}
}
