import { written } from "#engine/update/written_files";
import { type ExceptionInfo, FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { EncodeDecode } from "#scripts/client_core/modules/encode_decode";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";

/** Holds everything that hot updates write, and nothing else. */
export const UPDATE_FOLDER = "game/";

/** Where the phone app finds the folders that come before its own, as a JSON list. */
export const SEARCH_PATHS = "HotUpdateSearchPaths";

const APP_VERSION = "RemoteManifestVersion";
const CLEAR_FIRST = "restartWithClearHotUpdate";
const ERROR_COUNT = "hot_update_err_";
/** So many starts may fail with the same error before the update goes. */
const MOST_ERRORS = 2;

export const hasHotUpdate = () => written.has(UPDATE_FOLDER);

/**
 * Goes back to the installed files, from the next start on. The list of folders names some of the app itself too:
 * they stay.
 */
export async function clearNativeHotUpdate() {
  core.Storage.setItem(SEARCH_PATHS, "");
  try {
    await written.setSearchPaths([]);
    await written.removeFolder(UPDATE_FOLDER);
  } catch (error) {
    Log.e("[HotUpdate]", "clear", error);
  }
}

async function clearAndRestart() {
  await clearNativeHotUpdate();
  core.Device.restartMiniProgram();
}

/** Updates of an older app don't fit a newer one, and their scripts are running already. True: it starts anew. */
export function checkNewAppVersion() {
  const { appVersion } = SystemInfo;
  const before = core.Storage.getItem(APP_VERSION, appVersion);
  core.Storage.setItem(APP_VERSION, appVersion);
  if (before === String(appVersion) || !hasHotUpdate()) return false;
  void clearAndRestart();
  return true;
}

/** True when the game starts anew, without the update whose errors kept coming back. */
export function checkUpdateErrorAndRestart() {
  if (!hasHotUpdate() || core.Storage.getItem(CLEAR_FIRST) !== "1") return false;
  core.Storage.removeItem(CLEAR_FIRST);
  void clearAndRestart();
  return true;
}

/** Counts the errors of scripts that an update has brought, over all starts. */
export function onJSError({ message = "", stack }: ExceptionInfo) {
  const text = stack || message;
  const key = ERROR_COUNT + EncodeDecode.hex_md5(text);
  const count = Number(core.Storage.getItem(key, 0));
  Log.e("[HotUpdate]", count, text);
  if (count < MOST_ERRORS) {
    core.Storage.setItem(key, count + 1);
    return;
  }
  core.Storage.removeItem(key);
  Notifier.trigger(FrameEvent.ON_REG_EXCEPTION, { message: text, err_type: "hot_update_err" });
  core.Storage.setItem(CLEAR_FIRST, "1");
}
