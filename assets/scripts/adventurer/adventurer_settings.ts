import { regSysConfig } from "#scripts/client_core/settings/system_info";

@regSysConfig("UltimateAdventurer")
class AdventurerSettings {
  closeUltimateAdventurer = false;
  /** The rewards for the places stay to be seen. */
  hideUltimateRank = false;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends AdventurerSettings {}
}
