import { FrameEvent } from "#scripts/client_core/event";
import { Notifier } from "#scripts/client_core/notifier";
import { Obs } from "#scripts/client_core/obs";
import { getGameObjectPropByStr, register_updater } from "#scripts/entity/record_binding";
import { buildConfigLoad, ConfigLoad } from "#scripts/game_data/config_load";
import type { LoadedTables } from "#scripts/game_data/tables/table_rows";
import { GameEventType } from "#scripts/global/game_event";
import { Launcher } from "./launcher";

/** What begins with the framework and lives as long as the game. */
const appDelegate = {
  onBoot() {
    Launcher.init();
    // After the login manager's own listener, which notes the return.
    Notifier.listen(FrameEvent.FRAME_ON_SHOW, () => Launcher.connect(), appDelegate);
  },

  onTablesLoaded(tables: Record<string, unknown>) {
    buildConfigLoad(tables as LoadedTables);
    Object.assign(globalThis, { ConfigLoad });
  },
};

// Screens can follow the player's record.
Obs.initGameObjectProto(getGameObjectPropByStr, register_updater);

Notifier.listen(FrameEvent.SYS_BOOT_SUCCESS, appDelegate.onBoot, appDelegate, true);
// Listens before all others: they read the tables when they hear of them.
Notifier.listen(GameEventType.CONFIG_LOADED, appDelegate.onTablesLoaded, appDelegate);
