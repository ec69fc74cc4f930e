import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { leaveGame } from "./restart";
import { createMaintenanceNotice, type StopServerNotice, stopServerNotices } from "./stop_server_notices";

let shownNotice: StopServerNotice | undefined;

/** Maintenance notice for when the game server itself refuses all players. */
export const maintenanceNotice = {
  get isOpen() {
    return shownNotice !== undefined;
  },

  open() {
    shownNotice = createMaintenanceNotice(SystemInfo.stopServer?.content, leaveGame);
    stopServerNotices.open(shownNotice);
  },

  /** Removes the notice when the server lets players in again. */
  withdraw() {
    if (shownNotice) stopServerNotices.withdraw(shownNotice);
    shownNotice = undefined;
  },
};
