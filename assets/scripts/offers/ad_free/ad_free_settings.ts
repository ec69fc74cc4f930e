import { regSysConfig } from "#scripts/client_core/settings/system_info";

@regSysConfig("freeADsWeekData")
class FreeAdsWeekSettings {
  /** If 0, the week without ads is disabled, even if the event table enables it. */
  freeADsWeekOpen = 1;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends FreeAdsWeekSettings {}
}
