import { regSysConfig } from "#scripts/client_core/settings/system_info";

@regSysConfig("UltimateAdventurer")
class AdventurerSettings {
  closeUltimateAdventurer = false;
  /** Hides the ranking. Its rewards stay visible. */
  hideUltimateRank = false;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends AdventurerSettings {}
}
