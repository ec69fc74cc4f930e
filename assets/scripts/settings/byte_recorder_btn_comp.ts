import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Label } from "#engine/widgets/label";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { TimeUtils } from "#scripts/client_core/time/time_utils";
import { GameDataByteRecorder, RECORD_STATUS } from "#scripts/game_data/gamedata_byte_recorder";
import { GameEventType } from "#scripts/global/definitions/game_event";

/** The button that records a clip of the game, on platforms that support it. */
@component("ByteRecorderBtnComp")
export class ByteRecorderBtnComp extends BaseComponent {
  @ncg("record") idleIcon: Node;
  @ncg("record_ing") recordingIcon: Node;
  @ncg("startLab") startText: Node;
  @ncg("ingLab") recordingText: Node;
  @ncg({ path: "time", type: "Label" }) time: Label;
  /** Start of the latest recording in seconds of server time, or 0 if there was none. */
  private startTime = 0;

  override start() {
    Notifier.listen(GameEventType.RECORDING_STATUS_CHANGED, this.draw, this);
    this.draw();
  }

  override update() {
    if (this.isRecording) this.time.text = TimeUtils.getFormatTime2(this.elapsedSeconds);
  }

  @ccg("record_btn")
  onClickBtn() {
    const recorder = GameDataByteRecorder;
    if (recorder._cur_status === RECORD_STATUS.START) {
      recorder._cur_status = RECORD_STATUS.RECORDING;
      recorder.startRecording();
    } else if (recorder._cur_status === RECORD_STATUS.RECORDING) {
      recorder._cur_status = RECORD_STATUS.END;
      recorder.endRecording();
    }
  }

  private get isRecording() {
    return GameDataByteRecorder._cur_status === RECORD_STATUS.RECORDING;
  }

  private get elapsedSeconds() {
    return this.startTime ? ServerTime.getServerTime() - this.startTime : 0;
  }

  private draw() {
    const { isRecording } = this;
    this.startTime = GameDataByteRecorder.start_record_time;
    for (const node of [this.idleIcon, this.startText]) node.active = !isRecording;
    for (const node of [this.recordingIcon, this.recordingText, this.time.node]) node.active = isRecording;
    this.schedule(this.check, 1, undefined, 0.01);
  }

  /** Stops the recording when it has reached its maximum length. */
  private check() {
    if (this.isRecording && this.elapsedSeconds < SystemInfo.record_screen_time) return;
    this.unschedule(this.check);
    if (this.isRecording) this.onClickBtn();
  }
}
