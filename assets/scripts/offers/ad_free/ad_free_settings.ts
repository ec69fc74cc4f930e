import { regSysConfig } from "#scripts/client_core/settings/system_info";

@regSysConfig("freeADsWeekData")
class FreeAdsWeekSettings {
  /** Off: rewards for ads cost an ad, whatever the event table says. */
  freeADsWeekOpen = 1;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends FreeAdsWeekSettings {}
}
