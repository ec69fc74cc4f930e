import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { CoreModuleGenerate } from "#scripts/client_core/modules/module_generate";
import { Log } from "#scripts/client_core/reports/log";
import { createUnsupportedService } from "./unsupported_service";

/* Services that aren't used on phones. Callers can still look them up and call them without effect. */

export class BridgesInterface extends CoreModuleGenerate("Bridges") {
  sendMessage(message: unknown) {
    Notifier.trigger(FrameEvent.PLATFORM_BRIDGES_MSG, message);
  }
}

const FILE_SYSTEM_TAG = "[FileSystem]";

export class FileSystemInterface extends createUnsupportedService(FILE_SYSTEM_TAG, [
  "mkdir",
  "rmdir",
  "pathExist",
  "dirExist",
  "readdir",
  "readFile",
  "removeFileByPath",
  "unzip",
  "downloadFile",
  "renameSync",
  "ensureDirFor",
  "moveFile",
  "moveCacheFile",
  "getFileMd5",
]) {
  constructor() {
    super();
    core.setModule("FileSystem", this);
  }

  getWritablePath() {
    Log.ni(FILE_SYSTEM_TAG, "getWritablePath");
    return "";
  }

  writablePath(path: string) {
    Log.ni(FILE_SYSTEM_TAG, "writablePath");
    return path;
  }

  readdirSync(_path: string): string[] {
    Log.ni(FILE_SYSTEM_TAG, "readdirSync");
    return [];
  }

  supportAsyncMd5() {
    return false;
  }
}

export class VideoManagerInterface {
  _onComplete?: () => void;
  _onError?: () => void;
  _busy = false;

  constructor() {
    core.setModule("VideoManager", this);
  }

  isSupported() {
    return false;
  }

  show(_options?: unknown) {
    return false;
  }

  destroy() {}

  onComplete() {
    this._onComplete?.();
  }

  onError() {
    this._onError?.();
  }
}

export class SNSOpenRegionInterface extends createUnsupportedService("[SNSOpenRegionInterface]", [
  "getOpenData",
  "sendLevelUp",
  "getOpenDataContext",
  "sendStoryLevel",
  "sendUpClampLevel",
  "sendAllFriend",
  "sendRankFriend",
  "sendStoryFriend",
  "sendPotentialFriend",
  "sendOrientshare",
  "sendReciveInvite",
  "sendSnakeScoreRank",
  "setSnakeScoreLevel",
  "setSnakeScore",
]) {
  constructor() {
    super();
    core.setModule("SNSOpenRegion", this);
  }
}

/** Screen recording. Phones don't offer it, so its operations have no effect. */
export class RecorderManagerInterface extends createUnsupportedService("[RecorderManagerInterface]", [
  "load",
  "again",
  "show",
  "startRecorder",
  "stopRecorder",
  "videoShare",
  "hasScreenRecordAuth",
]) {
  constructor() {
    super();
    core.setModule("RecorderManager", this);
  }
}

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    Bridges: BridgesInterface;
    FileSystem: FileSystemInterface;
    VideoManager: VideoManagerInterface;
    SNSOpenRegion: SNSOpenRegionInterface;
    RecorderManager: RecorderManagerInterface;
  }
}
