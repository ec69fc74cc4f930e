import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { Log } from "#scripts/client_core/reports/log";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";

/** Windows that tell the player about a slow or lost connection, and what to do about it. */
const DIALOG_WINDOWS = [
  "msg_box_window",
  "loading_window",
  "stop_server_window",
  "login_waiting_window",
  "waiting_sign",
] as const;

/**
 * Loads the windows in `DIALOG_WINDOWS` while there is a connection, because they can't be loaded without
 * one.
 */
export function preloadDialogs() {
  for (const name of DIALOG_WINDOWS) {
    const resPath = UIUtils.toNameClass(name).viewClass?.resPath;
    if (!resPath) continue;
    AssetsLoader.loadPrefab(resPath, (error) => {
      if (error) Log.w("[LoadManager]", "preloading failed for", name, error);
    });
  }
}
