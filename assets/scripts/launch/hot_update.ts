import { fileStorage } from "#engine/update/file_storage";
import { type Update, type UpdateProgress, Updater } from "#engine/update/updater";
import { Const } from "#scripts/client_core/modules/const";
import { core } from "#scripts/client_core/modules/core_module";
import { GAEvent, GAPropValue } from "#scripts/client_core/reports/ga_event";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { Timer } from "#scripts/client_core/time/timer";
import { GF } from "#scripts/global/definitions/global_functions";
import type { LaunchScreen } from "./launch_screen";
import { loadCustomManifest } from "./local_manifest";
import { PersistentDialog } from "./persistent_dialog";
import { clearNativeHotUpdate, SEARCH_PATHS_KEY, UPDATE_FOLDER } from "./update_folder";

@regSysConfig("[nativeLoading]")
class UpdateSettings {
  /** Number of files that are downloaded at the same time. */
  maxFixDownCount = 8;
  /** Whether unencrypted updates are allowed, for a tester's own machine. */
  updateOverHttp = false;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends UpdateSettings {}
}

const TAG = "[HotUpdate]";

/** Storage key for a copy of the search paths, which older apps read. */
const SEARCH_PATHS_COPY_KEY = "searchFixPaths";
/** Storage key of the version that couldn't be installed at the previous start. */
const FAILED_VERSION_KEY = "hot_update_failed";

/** Seconds to read the message before the restart. */
const RESTART_DELAY_SECONDS = 2;

const toMegabytes = (bytes: number) => bytes / 1024 / 1024;

/** Whether to ask before the download. Without Wi-Fi, a large update may cost the player money. */
export function needsConfirmation(megabytes: number) {
  const { nativeSkipUpMB, nativeSkipUpTip, upTipNetworkTypeOpen } = SystemInfo;
  if (megabytes < nativeSkipUpMB || nativeSkipUpTip) return false;
  return !(upTipNetworkTypeOpen && core.Device.isWifiNetworkType());
}

/**
 * Updates the installed files before the game continues. If the search for an update fails, the game
 * continues with the existing files. If the installation fails, it restarts with the files that came with the
 * app.
 */
export class HotUpdate {
  private hasStarted = false;
  private readonly question = new PersistentDialog();
  private updatingFileName = "";

  constructor(private readonly screen: LaunchScreen) {}

  /**
   * Installs an update if there is one, only once per run. `packedManifest` is the path of the manifest that
   * came with the app.
   */
  async startUpd(packedManifest: string, goOn: () => void) {
    if (this.hasStarted) return;
    this.hasStarted = true;
    const updater = await this.createUpdater(packedManifest).catch(logProblem);
    const found = await updater?.check().catch(logProblem);
    if (updater && found && !hasJustFailed(found)) return this.offer(updater, found);
    GALog.ga(GAEvent.c_native_not_fix, { stage: GAPropValue.start });
    this.screen.tipLabel.text = "";
    goOn();
  }

  private async createUpdater(packedManifest: string) {
    const manifest = fileStorage.isOpen ? await loadCustomManifest(packedManifest) : undefined;
    if (!manifest) return undefined;
    const { maxFixDownCount: maxParallelDownloads, updateOverHttp } = SystemInfo;
    const allowHttp = updateOverHttp || DEBUG_MODEL;
    return new Updater(manifest, { folder: UPDATE_FOLDER, maxParallelDownloads, allowHttp });
  }

  private offer(updater: Updater, found: Update) {
    this.screen.progressBar.setProgressTo(0, 0, this.screen.showPercent);
    const megabytes = Number(toMegabytes(found.bytes).toFixed(2));
    if (!needsConfirmation(megabytes)) return void this.download(updater, found);
    const content = `i18n_704(${megabytes}MB)`;
    const buttonOptions = { showCancel: true, cancelText: "i18n_705", confirmText: "i18n_176" };
    this.question.open({ title: "i18n_12198", content, ...buttonOptions }, ({ cancel }) => {
      if (cancel) core.Device.exitGameProgram();
      else void this.download(updater, found);
    });
  }

  private async download(updater: Updater, found: Update) {
    GALog.ga(GAEvent.c_native_fix, { stage: GAPropValue.start });
    try {
      await updater.update(found, (progress) => this.showProgress(progress));
      await install(updater.searchPaths);
    } catch (error) {
      this.onFailed(found, error);
      return;
    }
    GALog.ga(GAEvent.c_native_fix, { stage: GAPropValue.success });
    core.Storage.setItem(Const.NATIVE_FIX_RESTART, "1");
    this.screen.tipLabel.text = "";
    GF.showTip("i18n_708");
    Timer.setTimer(this, restart, RESTART_DELAY_SECONDS, 0);
  }

  private onFailed({ version }: Update, error: unknown) {
    logProblem(error);
    GALog.ga(GAEvent.c_native_fix, { stage: GAPropValue.failed, err_msg: (error as Error).message ?? "" });
    this.screen.tipLabel.text = "i18n_707";
    core.Storage.setItem(FAILED_VERSION_KEY, version);
    this.question.open({ title: "i18n_3", content: "i18n_707" }, async () => {
      await clearNativeHotUpdate();
      restart();
    });
  }

  private showProgress({ done, total, file }: UpdateProgress) {
    const { progressBar, progressLbl, tipLabel } = this.screen;
    progressBar.setProgressTo(total > 0 ? done / total : 0);
    progressLbl.text = `${toMegabytes(done).toFixed(2)}M / ${toMegabytes(total).toFixed(2)}M`;
    this.updatingFileName =
      file
        .slice(file.lastIndexOf("/") + 1)
        .split("-")
        .at(-1) || this.updatingFileName;
    tipLabel.text = `i18n_706\n${this.updatingFileName}`;
  }
}

const logProblem = (error: unknown) => void Log.w(TAG, error);

const restart = () => core.Device.restartMiniProgram();

/** Makes the updated files take precedence after the next start. */
async function install(searchPaths: string[]) {
  const paths = [...new Set([...searchPaths, ...fileStorage.searchPaths])];
  await fileStorage.setSearchPaths(paths);
  for (const key of [SEARCH_PATHS_KEY, SEARCH_PATHS_COPY_KEY])
    core.Storage.setItem(key, JSON.stringify(paths));
}

/**
 * Whether this update failed at the previous start. A broken package must not keep players out, so every
 * second start skips it.
 */
function hasJustFailed({ version }: Update) {
  const failed = core.Storage.getItem(FAILED_VERSION_KEY);
  core.Storage.removeItem(FAILED_VERSION_KEY);
  return failed === version;
}
