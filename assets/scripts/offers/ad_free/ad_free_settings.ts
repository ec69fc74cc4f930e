import { regSysConfig } from "#scripts/client_core/settings/system_info";

@regSysConfig("freeADsWeekData")
class FreeAdsWeekSettings {
  /** 0 disables the week without ads, whatever the event table says. */
  freeADsWeekOpen = 1;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends FreeAdsWeekSettings {}
}
