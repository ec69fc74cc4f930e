import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { leaveGame } from "./restart";
import { maintenanceWith, type StopServerNotice, stopServerNotices } from "./stop_server_notices";

let shown: StopServerNotice | undefined;

/** Maintenance notice for when the game server itself refuses all players. */
export const maintenanceNotice = {
  get isOpen() {
    return shown !== undefined;
  },

  open() {
    shown = maintenanceWith(SystemInfo.stopServer?.content, leaveGame);
    stopServerNotices.open(shown);
  },

  /** Removes the notice when the server lets players in again. */
  withdraw() {
    if (shown) stopServerNotices.withdraw(shown);
    shown = undefined;
  },
};
