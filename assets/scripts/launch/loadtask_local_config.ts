import { assets } from "#engine/assets/assets";
import type { JsonAsset } from "#engine/assets/kinds";
import { clock } from "#engine/clock";
import { scheduler } from "#engine/scheduler";
import { AssetsDownload } from "#scripts/client_core/assets/assets_download";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { hallScripts } from "#scripts/client_core/modules/chunks";
import { covertJson } from "#scripts/client_core/modules/table_json";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { DownloadConfig } from "./download_config";
import { showDownloadFailure } from "./download_failure";
import { LoadtaskBase, type LoadtaskOptions } from "./loadtask_base";
import "./local_config_event";
import type { Answer } from "./persistent_dialog";
import { restartGame } from "./restart";
import { taskQuestion } from "./task_question";

/** Key that pauses the background download while the tables load, so that it doesn't compete with them. */
const PAUSE_KEY = "loadLocalConfig";
/**
 * Seconds before each retry of a failed load. After the last entry, its delay is used for all further
 * retries.
 */
const RETRY_DELAYS_SECONDS = [0.01, 1, 2, 4];

/** Paths of all built-in tables except those of the languages. */
const getBuiltInTablePaths = () =>
  assets
    .getBundle("resources")
    .list()
    .filter(({ path, type }) => type === "json" && /^ClientConfig\/(?!i18)/.test(path))
    .map(({ path }) => path);

/** Loads all data tables and publishes them together with `CONFIG_LOADED`. */
export class LoadtaskLocalConfig extends LoadtaskBase {
  override _TAG = "LoadtaskLocalConfig";
  override _gaTag = "local_config";
  override _tips = ["i18n_12089"];
  override timeout = 50;

  _resList: string[] = [];
  /** Rows by table name. */
  loadedConfigs: Record<string, unknown> = Object.create(null);
  startTime = 0;
  private failureCount = 0;

  constructor(options?: LoadtaskOptions) {
    super(options);
    Notifier.listen(FrameEvent.COLLECT_CONFIG_END, this.onCollectConfig, this);
  }

  /**
   * Adds paths of tables that features need. Each retry asks the features again, so known paths are skipped.
   */
  onCollectConfig(paths: string[] = []) {
    this._resList.push(...paths.filter((path) => !this._resList.includes(path)));
  }

  override onStart() {
    this.onCollectConfig(getBuiltInTablePaths());
    Notifier.trigger(FrameEvent.COLLECT_CONFIG_START);
    this.doStart();
    this.startTime = clock.steady();
  }

  doStart() {
    super.onStart();
    AssetsDownload.asyncPause(PAUSE_KEY);
    this.print("加载配置中");
    this.loadConfigs();
  }

  loadConfigs() {
    if (SystemInfo.downConfig && !SystemInfo.ignoreDownConfig) {
      DownloadConfig.startCheckConfig(
        this._resList,
        this.safeCall(this.onDownloaded),
        this.safeCall(this.onDownloadFailed),
      );
      return;
    }
    const printProgress = (done: number) => this.print(`加载配置中:${done}`);
    const done = this.safeCall(this.onLoaded);
    AssetsLoader.loadAssets("", this._resList, "json", undefined, printProgress, done);
  }

  /**
   * Publishes the tables once the hall's scripts have loaded, because features read the tables as soon as
   * `CONFIG_LOADED` is triggered.
   */
  onLoadSuccess() {
    hallScripts.whenLoaded(this.safeCall(this.publish));
  }

  private publish() {
    if (this.handleSucced) return;
    // Logged as an error, because only errors are printed outside debug mode.
    Log.e(this._TAG, `loadConfigTime: ${Math.round(clock.steady() - this.startTime)}`);
    Notifier.trigger(FrameEvent.CONFIG_LOADED, this.loadedConfigs);
    Notifier.ignoreScope(this);
    // Cancel a retry that an earlier failure may have scheduled.
    scheduler.unscheduleAll(this);
    taskQuestion.withdraw();
    this.handleSucced = true;
    AssetsDownload.asyncContinue(PAUSE_KEY);
    super.onSuccess();
  }

  override onTimeout() {
    super.onTimeout();
    const buttonOptions = { showCancel: true, cancelText: "i18n_690", confirmText: "i18n_691" };
    taskQuestion.open(
      { title: "i18n_3", content: "i18n_689", ...buttonOptions },
      this.safeCall(({ cancel }: Answer) => {
        if (cancel) restartGame();
        else this.onStart();
      }),
    );
  }

  private onLoaded(error?: Error, tables: JsonAsset[] = []) {
    if (error) {
      this.onLoadFailed(error);
      return;
    }
    if (this.handleSucced) return;
    for (const { name, json } of tables) this.loadedConfigs[name] ??= covertJson(json);
    this.onLoadSuccess();
  }

  private onLoadFailed(error: Error) {
    Log.e(this._TAG, "配置加载错误:", error.message);
    this._onFailed(error);
    if (this.handleSucced) return;
    const delaySeconds = RETRY_DELAYS_SECONDS[Math.min(this.failureCount++, RETRY_DELAYS_SECONDS.length - 1)];
    scheduler.once(this, this.onStart, delaySeconds);
  }

  private onDownloaded(tables: Record<string, unknown>) {
    this.loadedConfigs = tables;
    this.onLoadSuccess();
  }

  private onDownloadFailed(error: unknown) {
    this.clearTimeout();
    showDownloadFailure(error, this.safeCall(this.onStart));
    this._onFailed(error);
  }
}
