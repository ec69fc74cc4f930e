import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { leaveGame } from "./restart";
import { maintenanceWith, type StopServerNotice, stopServerNotices } from "./stop_server_notices";

let shown: StopServerNotice | undefined;

/** Notice that the game server itself lets nobody in. */
export const maintenanceNotice = {
  get isOpen() {
    return shown !== undefined;
  },

  open() {
    shown = maintenanceWith(SystemInfo.stopServer?.content, leaveGame);
    stopServerNotices.open(shown);
  },

  /** Called when the server lets players in again. */
  withdraw() {
    if (shown) stopServerNotices.withdraw(shown);
    shown = undefined;
  },
};
