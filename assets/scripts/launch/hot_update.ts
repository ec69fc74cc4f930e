import { type Update, type UpdateProgress, Updater } from "#engine/update/updater";
import { written } from "#engine/update/written_files";
import { Const } from "#scripts/client_core/modules/const";
import { core } from "#scripts/client_core/modules/core_module";
import { GAEvent, GAPropValue } from "#scripts/client_core/reports/ga_event";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { regSysConfig, SystemInfo } from "#scripts/client_core/settings/system_info";
import { Timer } from "#scripts/client_core/time/timer";
import { GF } from "#scripts/global/facts/global_functions";
import type { LaunchStage } from "./launch_stage";
import { loadCustomManifest } from "./local_manifest";
import { StandingQuestion } from "./standing_question";
import { clearNativeHotUpdate, SEARCH_PATHS, UPDATE_FOLDER } from "./update_folder";

@regSysConfig("[nativeLoading]")
class UpdateSettings {
  /** How many files of an update come at once. */
  maxFixDownCount = 8;
  /** Lets updates come unencrypted, from a tester's own machine. */
  updateOverHttp = false;
}

declare module "#scripts/client_core/settings/system_info" {
  interface SysConfig extends UpdateSettings {}
}

const TAG = "[HotUpdate]";

/** The list of folders once more, for older apps. */
const SEARCH_PATHS_COPY = "searchFixPaths";
/** The version that could not be installed at the start before this one. */
const FAILED = "hot_update_failed";

/** Seconds in which the player reads what comes. */
const FAREWELL = 2;

const inMB = (bytes: number) => bytes / 1024 / 1024;

/** Large ones cost players money who are not in a Wi-Fi. */
export function asksFirst(megabytes: number) {
  const { nativeSkipUpMB, nativeSkipUpTip, upTipNetworkTypeOpen } = SystemInfo;
  if (megabytes < nativeSkipUpMB || nativeSkipUpTip) return false;
  return !(upTipNetworkTypeOpen && core.Device.isWifiNetworkType());
}

/**
 * Brings the installed files up to date before the game goes on. Whatever is wrong with an update, the player gets
 * into the game with the files that are there.
 */
export class HotUpdate {
  private started = false;
  private readonly question = new StandingQuestion();
  private updatingFileName = "";

  constructor(private readonly stage: LaunchStage) {}

  /** Once in a run; the path is that of the manifest packed with the app. */
  async startUpd(packedManifest: string, goOn: () => void) {
    if (this.started) return;
    this.started = true;
    const updater = await this.makeUpdater(packedManifest).catch(tellProblem);
    const found = await updater?.check().catch(tellProblem);
    if (updater && found && !hasJustFailed(found)) return this.offer(updater, found);
    GALog.ga(GAEvent.c_native_not_fix, { stage: GAPropValue.start });
    this.stage.tipLabel.text = "";
    goOn();
  }

  private async makeUpdater(packedManifest: string) {
    const manifest = written.isOpen ? await loadCustomManifest(packedManifest) : undefined;
    if (!manifest) return undefined;
    const { maxFixDownCount: parallel, updateOverHttp } = SystemInfo;
    const allowHttp = updateOverHttp || DEBUG_MODEL;
    return new Updater(manifest, { folder: UPDATE_FOLDER, parallel, allowHttp });
  }

  private offer(updater: Updater, found: Update) {
    this.stage.progressBar.setProgressTo(0, 0, this.stage.showPercent);
    const megabytes = Number(inMB(found.bytes).toFixed(2));
    if (!asksFirst(megabytes)) return void this.download(updater, found);
    const content = `i18n_704(${megabytes}MB)`;
    const captions = { showCancel: true, cancelText: "i18n_705", confirmText: "i18n_176" };
    this.question.ask({ title: "i18n_12198", content, ...captions }, ({ cancel }) => {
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
    this.stage.tipLabel.text = "";
    GF.showTip("i18n_708");
    Timer.setTimer(this, restart, FAREWELL, 0);
  }

  private onFailed({ version }: Update, error: unknown) {
    tellProblem(error);
    GALog.ga(GAEvent.c_native_fix, { stage: GAPropValue.failed, err_msg: (error as Error).message ?? "" });
    this.stage.tipLabel.text = "i18n_707";
    core.Storage.setItem(FAILED, version);
    this.question.ask({ title: "i18n_3", content: "i18n_707" }, async () => {
      await clearNativeHotUpdate();
      restart();
    });
  }

  private showProgress({ done, total, file }: UpdateProgress) {
    const { progressBar, progressLbl, tipLabel } = this.stage;
    progressBar.setProgressTo(total > 0 ? done / total : 0);
    progressLbl.text = `${inMB(done).toFixed(2)}M / ${inMB(total).toFixed(2)}M`;
    this.updatingFileName =
      file
        .slice(file.lastIndexOf("/") + 1)
        .split("-")
        .at(-1) || this.updatingFileName;
    tipLabel.text = `i18n_706\n${this.updatingFileName}`;
  }
}

const tellProblem = (error: unknown) => void Log.w(TAG, error);

const restart = () => core.Device.restartMiniProgram();

/** From the next start on, the files of the update come first. */
async function install(searchPaths: string[]) {
  const paths = [...new Set([...searchPaths, ...written.searchPaths])];
  await written.setSearchPaths(paths);
  for (const key of [SEARCH_PATHS, SEARCH_PATHS_COPY]) core.Storage.setItem(key, JSON.stringify(paths));
}

/** A package that can't be installed must not keep players out: each second start goes without it. */
function hasJustFailed({ version }: Update) {
  const failed = core.Storage.getItem(FAILED);
  core.Storage.removeItem(FAILED);
  return failed === version;
}
