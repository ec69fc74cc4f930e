import { Notifier } from "#scripts/client_core/events/notifier";
import { bus } from "#scripts/client_core/modules/business";
import { core } from "#scripts/client_core/modules/core_module";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import { confirmThen } from "#scripts/global/windows/confirm_then";

export enum RECORD_STATUS {
  START = 0,
  RECORDING = 1,
  END = 2,
}

/** Records clips of the game on platforms that support it, and offers to share them. */
export class GameDataByteRecorderClass {
  /**
   * Recording status that the player wants. The recording button sets it before it starts or ends a
   * recording.
   */
  _cur_status = RECORD_STATUS.START;
  /** Server time in seconds; 0 while not recording. */
  start_record_time = 0;
  /** Passed to the platform at the start and at the end of a recording. */
  recordParams: { success?(): void } = {};
  /** Whether some screens show the recording button on all platforms, for tests. */
  test = false;

  init() {}

  startRecording() {
    if (this._cur_status !== RECORD_STATUS.RECORDING) return;
    if (SystemInfo.checkScreenRecordAuth) {
      core.RecorderManager.hasScreenRecordAuth((isGranted: boolean) => this.onPermission(isGranted));
    } else this.doRecording();
  }

  doRecording() {
    this.start_record_time = ServerTime.getServerTime();
    this.recordParams = {};
    Notifier.trigger(GameEventType.RECORDING_STATUS_CHANGED);
    core.RecorderManager.startRecorder(this.recordParams);
  }

  endRecording() {
    Notifier.trigger(GameEventType.RECORDING_STATUS_CHANGED);
    if (this._cur_status !== RECORD_STATUS.END) return;
    this.recordParams.success = offerToShare;
    core.RecorderManager.stopRecorder(this.recordParams);
    this._cur_status = RECORD_STATUS.START;
    this.start_record_time = 0;
  }

  private onPermission(isGranted: boolean) {
    // Do nothing if the player has stopped the recording while the phone was asking for permission.
    if (this._cur_status !== RECORD_STATUS.RECORDING) return;
    if (isGranted) {
      this.doRecording();
      return;
    }
    this._cur_status = RECORD_STATUS.START;
    Notifier.trigger(GameEventType.RECORDING_STATUS_CHANGED);
    GF.showTip("i18n_737");
  }
}

function offerToShare() {
  const success = () => GF.showTip("i18n_738");
  const fail = () => GF.showTip("i18n_739");
  confirmThen("i18n_740", () => core.RecorderManager.videoShare({ shareKey: "", success, fail }));
}

export const GameDataByteRecorder = new GameDataByteRecorderClass();

bus.setModule("gamedata_byte_recorder", GameDataByteRecorder);

declare module "#scripts/client_core/modules/business" {
  interface BusinessModules {
    gamedata_byte_recorder: GameDataByteRecorderClass;
  }
}
