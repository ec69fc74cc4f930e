import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

/** For players whom the server keeps out. */
export function leaveGame() {
  if (SystemInfo.callExitGame) core.Device.exitGameProgram();
  else core.Device.restartMiniProgram();
}

/** The player's way to begin anew, on platforms that prefer it by leaving the game. */
export function restartGame() {
  if (SystemInfo.restarOrExitOpen) core.Device.restartOrExitMiniProgram();
  else core.Device.restartMiniProgram();
}
