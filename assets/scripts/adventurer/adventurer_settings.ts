import { regSysConfig } from "#scripts/client_core/settings/system_info";

@regSysConfig("UltimateAdventurer")
class AdventurerSettings {
  closeUltimateAdventurer = false;
  /** Whether the tab with the ranking is hidden. The tab with the rewards for each rank stays visible. */
  hideUltimateRank = false;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends AdventurerSettings {}
}
