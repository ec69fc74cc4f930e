import { ClientDelegate } from "#scripts/battle/client/client_delegate";
import { Obs } from "#scripts/client_core/binding/obs";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { getGameObjectPropByStr, register_updater } from "#scripts/entity/record_binding";
import { Launcher } from "./launcher";
import "./native_authenticate_window";
import "./server_confirm_window";

/**
 * Starts the launcher once the framework has booted, and restores the connection whenever the game returns
 * from the background.
 */
const appDelegate = {
  onBoot() {
    Launcher.init();
    // Register this after the login manager's own listener, which records the return to the game.
    Notifier.listen(FrameEvent.FRAME_ON_SHOW, () => Launcher.connect(), appDelegate);
  },
};

// Lets screens observe the player's record.
Obs.initGameObjectProto(getGameObjectPropByStr, register_updater);

Notifier.listen(FrameEvent.SYS_BOOT_SUCCESS, appDelegate.onBoot, appDelegate, true);
// Listen for loaded tables before the features do. This fills `ConfigLoad`, which features read as soon as
// they are notified.
ClientDelegate.init();
