import { regSysConfig } from "#scripts/client_core/settings/system_info";

@regSysConfig("UltimateAdventurer")
class AdventurerSettings {
  closeUltimateAdventurer = false;
  /** Hides the tab with the ranking. The tab with its rewards stays visible. */
  hideUltimateRank = false;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends AdventurerSettings {}
}
