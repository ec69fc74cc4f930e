import { type EventName, regEvent } from "#scripts/client_core/events/event";
import { regSysConfig } from "#scripts/client_core/settings/system_info";

/*
 * What features all over the game ask before an offer of the shop itself is there. This loads first, and the offers
 * follow.
 */

@regSysConfig("PushGiftManager")
class PushGiftSettings {
  /** Off: nothing in the game sells anything. */
  showShop = 1;
}

@regSysConfig("GameDataPrivilegeCards")
class PrivilegeCardSettings {
  /** The card whose owners get the rewards of ads without a video; -1 for none. */
  ADPrivilege = -1;
}

@regEvent("freeADsWeekData")
class FreeAdsEvents {
  /** The week without ads has begun or ended: ad buttons look different now. */
  FREE_ADS_RECIEVE_CHANGE: EventName<[]>;
  /** Something was claimed at an ad's placement. */
  FREE_ADS_WEEK: EventName<[placement: number]>;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends PushGiftSettings, PrivilegeCardSettings {}
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends FreeAdsEvents {}
}
