import { ClientDelegate } from "#scripts/battle/client/client_delegate";
import { Obs } from "#scripts/client_core/binding/obs";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getGameObjectPropByStr, register_updater } from "#scripts/entity/record_binding";
import { Launcher } from "./launcher";
import "./native_authenticate_window";
import "./server_confirm_window";

/** What begins with the framework and lives as long as the game. */
const appDelegate = {
  onBoot() {
    Launcher.init();
    // After the login manager's own listener, which notes the return.
    Notifier.listen(FrameEvent.FRAME_ON_SHOW, () => Launcher.connect(), appDelegate);
  },
};

// Screens can follow the player's record.
Obs.initGameObjectProto(getGameObjectPropByStr, register_updater);

Notifier.listen(FrameEvent.SYS_BOOT_SUCCESS, appDelegate.onBoot, appDelegate, true);
// Listens before the features: they read the tables when they hear of them.
ClientDelegate.init();
