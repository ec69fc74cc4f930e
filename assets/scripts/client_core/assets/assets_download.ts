import { ConsoleTool } from "#scripts/client_core/debug/console_tool";
import { type EventName, FrameEvent, regEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { Engine } from "#scripts/client_core/modules/engine";
import { CoreModuleGenerate } from "#scripts/client_core/modules/module_generate";
import { HTTP } from "#scripts/client_core/network/http";
import type { ConfigUpdateType } from "#scripts/client_core/settings/config_object";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import "#scripts/client_core/network/tcp_event";
import { Timer } from "#scripts/client_core/time/timer";

@regEvent("AssetsDownload")
class DownloadEvents {
  /** A whole list of assets has been downloaded. */
  GAME_ASSET_DOWDLOAD_DONE: EventName;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends DownloadEvents {}
}

/** Asset lists in download order. `pauseMs` is the number of milliseconds between two assets. */
const DOWNLOAD_QUEUE = [
  { list: "res_new_user_async.json", pauseMs: 1000 },
  { list: "res_common_async.json", pauseMs: 2000 },
];
const PROGRESS_KEY = "DownLoadProgressKey";
const MAX_LIST_RETRIES = 3;
const MAX_FAILURES = 5;

enum State {
  Idle = 0,
  Downloading = 1,
}

const getStorage = () => core.getModule("Storage", false);
const getDevice = () => core.getModule("Device", false);

/**
 * Downloads assets that the player will need later, one at a time. It pauses while any pause key is held, for
 * example while a screen loads.
 */
export class AssetsDownloadClass extends CoreModuleGenerate("AssetsDownload") {
  $asyncDownloadAssets: boolean | number = true;
  /** Names of download lists to skip. */
  $closeAsyncDownloads: string[] | undefined = undefined;
  state = State.Idle;
  pauseKeys = new Set<string>();
  /** Remaining seconds of a timed pause. */
  resumeTime = 0;
  private isInitialized = false;
  private hasBegun = false;
  private _curAnsycKey = "";
  private _downloadPeriod = 0;
  private _downloadResArray: unknown[] = [];
  /** Index of the next list in `DOWNLOAD_QUEUE`. */
  private _queueIdx = 0;
  private _downloadIdx = 0;
  private _downloadFailCount = 0;
  private _ansycConfigReTryCount = MAX_LIST_RETRIES;
  private _needAsyncDownload = false;
  private isFetching = false;
  /**
   * Where the download stopped in the last session. `queue` is the index after the unfinished list, `idx` the
   * index of the next asset in that list.
   */
  private unfinished = { queue: 0, idx: 0 };

  get pause() {
    return this.pauseKeys.size > 0;
  }

  override onModuleInitEnd() {
    super.onModuleInitEnd();
    Notifier.listen(FrameEvent.NETWORK_CONNECT_CHANGED, this.onNetworkChange, this);
    Notifier.listen(FrameEvent.TCP_OPENED, this.onSocketOpened, this);
    this.isInitialized = true;
    this.begin();
  }

  override onConfigUpdate(changed: ConfigUpdateType) {
    super.onConfigUpdate(changed);
    this.begin();
  }

  /** Pauses the download until the key is released or, given a number, for this many seconds. */
  asyncPause(key: string | number) {
    if (typeof key === "number") {
      this.resumeTime = Math.max(this.resumeTime, key);
      this.pauseKeys.add("time");
      if (!Timer.isScheduledTimer(this, this.countDown)) Timer.setTimer(this, this.countDown, 1);
    } else if (typeof key === "string") this.pauseKeys.add(key);
  }

  /** Releases a pause key, or all of them with "forceContinue". The download resumes once none is left. */
  asyncContinue(key: string) {
    if (key === "forceContinue" ? !this.pause : !this.pauseKeys.has(key)) return;
    if (key === "forceContinue") this.pauseKeys.clear();
    else this.pauseKeys.delete(key);
    if (!this.pauseKeys.has("time")) {
      this.resumeTime = 0;
      Timer.cancelTimer(this, this.countDown);
    }
    if (!this.pause && this.state === State.Downloading) this.asyncDownload();
  }

  /**
   * Whether a list of assets is being downloaded. Lists that this version has already completed are skipped.
   */
  needAsyncDownload() {
    return this._needAsyncDownload;
  }

  /** Starts downloading once the settings have loaded, because only the remote ones contain `cdnRoot`. */
  private begin() {
    if (this.hasBegun || !this.isInitialized || !this.$open) return;
    if (this.$asyncDownloadAssets && !SystemInfo.cdnRoot) return;
    this.hasBegun = true;
    this.restoreProgress();
    this.checkAsyncDownload();
  }

  private restoreProgress() {
    const stored = getStorage()?.getItem(PROGRESS_KEY);
    if (!stored) return;
    try {
      const { version, queue, idx } = JSON.parse(stored);
      if (version !== SystemInfo.version || !(queue > 0) || !(idx > 0)) return;
      this.unfinished = { queue, idx };
      // The stored index is the one after the unfinished list, so go back to resume that list.
      this._queueIdx = queue - 1;
    } catch (error) {
      this.logW("getServerConfig error :", (error as Error).message);
    }
  }

  /** Requests the next list that is needed or, with `isRetry`, the current one. */
  private checkAsyncDownload(isRetry = false) {
    this._needAsyncDownload = false;
    if (this.state !== State.Idle) return;
    if (!this.$asyncDownloadAssets) {
      ConsoleTool.print("[ACDL]未开启");
      return;
    }
    const next = isRetry ? DOWNLOAD_QUEUE[this._queueIdx - 1] : DOWNLOAD_QUEUE[this._queueIdx++];
    if (!next) {
      ConsoleTool.print("所有[ACDL]已完成");
      return;
    }
    const { list, pauseMs } = next;
    this._downloadPeriod = pauseMs;
    if (this.$closeAsyncDownloads?.includes(list)) {
      ConsoleTool.print(`已关闭:${list}[ACDL]`);
      this.checkAsyncDownload();
    } else if (getStorage()?.getItem(list) === SystemInfo.version) {
      ConsoleTool.print(`无需[ACDL]:${list}`);
      this.checkAsyncDownload();
    } else {
      this._needAsyncDownload = true;
      this.fetchList(list);
    }
  }

  private fetchList(list: string) {
    HTTP.request(SystemInfo.cdnRoot + list, {
      onSuccess: (paths: unknown) => {
        if (Array.isArray(paths) && paths.length > 0) {
          this._ansycConfigReTryCount = MAX_LIST_RETRIES;
          this.startList(list, paths);
        } else {
          ConsoleTool.print("[ACDL]配置获取失败");
          this.checkAsyncDownload();
        }
      },
      onFail: () => {
        ConsoleTool.print(`检测[ACDL]失败${this._ansycConfigReTryCount}`);
        const isRetry = this._ansycConfigReTryCount > 0;
        if (isRetry) this._ansycConfigReTryCount--;
        this.checkAsyncDownload(isRetry);
      },
    });
  }

  private startList(list: string, paths: unknown[]) {
    this._curAnsycKey = list;
    this._downloadResArray = paths;
    this._downloadIdx = this.unfinished.queue === this._queueIdx ? this.unfinished.idx : 0;
    this._downloadFailCount = 0;
    ConsoleTool.print(`[ACDL]:${this._downloadIdx}/${paths.length}`);
    this.state = State.Downloading;
    this.asyncDownload();
  }

  private asyncDownload() {
    // If a pause ends while an asset is still loading, don't start a second download.
    if (!this.$asyncDownloadAssets || this.pause || this.isFetching) return;
    const list = this._downloadResArray;
    while (this._downloadIdx < list.length && !isPath(list[this._downloadIdx])) this._downloadIdx++;
    if (this._downloadIdx >= list.length) {
      this.completeList();
      return;
    }
    const path = list[this._downloadIdx] as string;
    this.isFetching = true;
    Engine.preloadAsset(path).then(
      () => this.onAssetLoaded(),
      (error) => this.onAssetFailed(path, error),
    );
  }

  private onAssetLoaded() {
    this.isFetching = false;
    this._downloadFailCount = 0;
    this._downloadIdx++;
    if (this._downloadIdx % 10 === 0) this.storeProgress();
    ConsoleTool.print(`[ACDL]:${this._downloadIdx}/${this._downloadResArray.length}`);
    Timer.setTimer(this, this.asyncDownload, this._downloadPeriod / 1000, 0);
  }

  private onAssetFailed(path: string, error: unknown) {
    this.isFetching = false;
    this.logE("asyncDownload error:", path, error);
    ConsoleTool.print(`[ACDL]失败:${path}`);
    this._downloadFailCount++;
    // Stop when offline or after too many failures. The same asset is retried when a pause ends.
    if (!isConnected() || this._downloadFailCount > MAX_FAILURES) return;
    this._downloadIdx++;
    this.asyncDownload();
  }

  private completeList() {
    this.state = State.Idle;
    getStorage()?.setItem(this._curAnsycKey, SystemInfo.version);
    ConsoleTool.print(`[ACDL]:${this._curAnsycKey}`, `完成${this._downloadResArray.length}`);
    this._curAnsycKey = "";
    Notifier.trigger(FrameEvent.GAME_ASSET_DOWDLOAD_DONE);
    this.checkAsyncDownload();
  }

  private storeProgress() {
    const progress = { version: SystemInfo.version, queue: this._queueIdx, idx: this._downloadIdx };
    getStorage()?.setItem(PROGRESS_KEY, JSON.stringify(progress));
  }

  private countDown() {
    this.resumeTime--;
    if (this.resumeTime < 1) this.asyncContinue("time");
  }

  private onNetworkChange() {
    ConsoleTool.printWarn("网络状态变化:", getDevice()?.networkType ?? "none");
    if (!isConnected()) this.asyncPause("network");
  }

  private onSocketOpened() {
    this.asyncContinue("network");
  }
}

const isPath = (entry: unknown) => typeof entry === "string" && entry !== "";

const isConnected = () => getDevice()?.networkConnected() ?? true;

export const AssetsDownload = AssetsDownloadClass.initInstance(AssetsDownloadClass);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    AssetsDownload: AssetsDownloadClass;
  }
}
