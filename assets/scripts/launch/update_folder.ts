import { fileStorage } from "#engine/update/file_storage";
import { type ExceptionInfo, FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { EncodeDecode } from "#scripts/client_core/modules/encode_decode";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

/** Folder for everything that hot updates write, and nothing else. */
export const UPDATE_FOLDER = "game/";

/** Storage key of the folders that the phone app searches before its own, as a JSON list. */
export const SEARCH_PATHS_KEY = "HotUpdateSearchPaths";

const APP_VERSION_KEY = "RemoteManifestVersion";
const REMOVE_UPDATE_KEY = "restartWithClearHotUpdate";
const ERROR_COUNT_KEY = "hot_update_err_";
/**
 * Number of times that the same script error is tolerated, across all starts. The next one removes the
 * update.
 */
const MAX_ERRORS = 2;

export const hasHotUpdate = () => fileStorage.hasFiles(UPDATE_FOLDER);

/**
 * Makes the next start use the files that came with the app. Only deletes `UPDATE_FOLDER`, because the search
 * paths also contain folders of the app itself.
 */
export async function clearNativeHotUpdate() {
  core.Storage.setItem(SEARCH_PATHS_KEY, "");
  try {
    await fileStorage.setSearchPaths([]);
    await fileStorage.removeFolder(UPDATE_FOLDER);
  } catch (error) {
    Log.e("[HotUpdate]", "clear", error);
  }
}

async function removeUpdateAndRestart() {
  await clearNativeHotUpdate();
  core.Device.restartMiniProgram();
}

/**
 * Removes an update that was made for an older app, and restarts because its scripts are already running.
 * Returns whether the game restarts.
 */
export function checkNewAppVersion() {
  const { appVersion } = SystemInfo;
  const previousVersion = core.Storage.getItem(APP_VERSION_KEY, appVersion);
  core.Storage.setItem(APP_VERSION_KEY, appVersion);
  if (previousVersion === String(appVersion) || !hasHotUpdate()) return false;
  void removeUpdateAndRestart();
  return true;
}

/** Removes an update that keeps causing errors, and restarts. Returns whether the game restarts. */
export function checkUpdateErrorAndRestart() {
  if (!hasHotUpdate() || core.Storage.getItem(REMOVE_UPDATE_KEY) !== "1") return false;
  core.Storage.removeItem(REMOVE_UPDATE_KEY);
  void removeUpdateAndRestart();
  return true;
}

/**
 * Counts errors in the scripts of an update, across all starts. After too many, the next start removes the
 * update.
 */
export function onJSError({ message = "", stack }: ExceptionInfo) {
  const text = stack || message;
  const key = ERROR_COUNT_KEY + EncodeDecode.hex_md5(text);
  const count = Number(core.Storage.getItem(key, 0));
  Log.e("[HotUpdate]", count, text);
  if (count < MAX_ERRORS) {
    core.Storage.setItem(key, count + 1);
    return;
  }
  core.Storage.removeItem(key);
  Notifier.trigger(FrameEvent.ON_REG_EXCEPTION, { message: text, err_type: "hot_update_err" });
  core.Storage.setItem(REMOVE_UPDATE_KEY, "1");
}
