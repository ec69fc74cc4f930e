import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

/** The player's way to begin anew, on platforms that prefer it by leaving the game. */
export function restartGame() {
  if (SystemInfo.restarOrExitOpen) core.Device.restartOrExitMiniProgram();
  else core.Device.restartMiniProgram();
}
