import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { Log } from "#scripts/client_core/reports/log";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";

/** What tells the player that the connection is slow or gone, and what can be done about it. */
const DIALOGS = [
  "msg_box_window",
  "loading_window",
  "stop_server_window",
  "login_waiting_window",
  "waiting_sign",
] as const;

/** Loads them while there is a connection: without one they could not be fetched any more. */
export function preloadDialogs() {
  for (const name of DIALOGS) {
    const resPath = UIUtils.toNameClass(name).viewClass?.resPath;
    if (!resPath) continue;
    AssetsLoader.loadPrefab(resPath, (error) => {
      if (error) Log.w("[LoadManager]", "no prefab yet for", name, error);
    });
  }
}
