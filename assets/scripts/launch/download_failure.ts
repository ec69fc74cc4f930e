import { scheduler } from "#engine/scheduler";
import { AssetsDownload } from "#scripts/client_core/assets/assets_download";
import { core } from "#scripts/client_core/modules/core_module";
import { Engine } from "#scripts/client_core/modules/engine";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { DownloadConfig } from "./download_config";
import { getErrorText } from "./loadtask_base";
import { restartGame } from "./restart";
import { taskQuestion } from "./task_question";

/**
 * Tells the player why the tables couldn't be downloaded. The only button restarts the game, or only the
 * download.
 */
export function showDownloadFailure(error: unknown, retry: () => void) {
  const { newestVersion, version, showDownloadErr } = SystemInfo;
  const isOutdated = newestVersion !== "" && newestVersion !== version;
  const cause = error ? getErrorText(error) : "";
  const reason = isOutdated ? core.I18N.getCfgString(`i18n_698(${newestVersion})`) : cause;
  const needsRestart = isOutdated || cause.includes("storage") || SystemInfo.configClearCache;
  const content = showDownloadErr && reason ? `i18n_687\ni18n_688${reason}` : "i18n_687";
  taskQuestion.open({ title: "i18n_3", content }, () => {
    if (needsRestart) clearCacheAndRestart();
    else DownloadConfig.clearAll(retry);
  });
}

function clearCacheAndRestart() {
  // This pause is never released, because nothing else should be downloaded in this run.
  AssetsDownload.asyncPause("localConfig");
  Engine.clearCacheAssets();
  scheduler.once({}, restartGame, 1);
}
