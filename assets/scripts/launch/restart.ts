import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

/** Closes the game, or restarts it if `callExitGame` is off. For players that the server keeps out. */
export function leaveGame() {
  if (SystemInfo.callExitGame) core.Device.exitGameProgram();
  else core.Device.restartMiniProgram();
}

/**
 * Restarts the game at the player's request. With `restarOrExitOpen`, the platform may close the game
 * instead.
 */
export function restartGame() {
  if (SystemInfo.restarOrExitOpen) core.Device.restartOrExitMiniProgram();
  else core.Device.restartMiniProgram();
}
