import { clock } from "#engine/clock";
import { game } from "#engine/game";
import { type ExceptionInfo, FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { core } from "#scripts/client_core/modules/core_module";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { Timer } from "#scripts/client_core/time/timer";
import { GF } from "#scripts/global/definitions/global_functions";

interface FrameSample {
  count: number;
  time: number;
}

/** Offers a restart if the game is slow for long, or after an error that the operators have listed. */
class RestartManagerClass {
  /** Time at which the frame rate was last good, on the monotonic clock. */
  lowFrameRateStartTime = 0;
  /** Timer callback that measures the frame rate. */
  frameRateInterval: (() => void) | undefined = undefined;
  /** Whether the window has already been shown. Once per session is enough. */
  showingWindow = false;
  inLowFrameRate = false;
  private lastSample: FrameSample | undefined = undefined;

  init() {
    if (!SystemInfo.restartOpen) return;
    Notifier.listen(FrameEvent.ON_GAME_EXCEPTION, this.onEvtGameException, this);
    // No frames are drawn in the background, so start counting again.
    Notifier.listen(FrameEvent.FRAME_ON_SHOW, this.resetSample, this);
    this.setFrameRateInterval();
  }

  setFrameRateInterval() {
    const [minFrameRate, seconds] = SystemInfo.restartFrameRateConfig ?? [];
    if (!minFrameRate || !seconds) return;
    if (this.frameRateInterval) Timer.cancelTimer(this, this.frameRateInterval);
    this.frameRateInterval = () => this.checkFrameRate(minFrameRate, seconds * 1000);
    this.resetSample();
    Timer.setTimer(this, this.frameRateInterval, 1);
  }

  onEvtGameException(info?: Partial<ExceptionInfo>) {
    if (!info) return;
    const { message = "", stack = "" } = info;
    Log.d("restart==> exception message", message);
    Log.d("restart==> exceptiion stack", stack);
    const { restartErrorMessages, restartErrorStacks } = SystemInfo;
    const isNamed =
      this.checkMatch(message, restartErrorMessages) || this.checkMatch(stack, restartErrorStacks);
    if (isNamed) this.showRestartWindowOnError();
  }

  /** Whether the text contains all parts of a pattern. The parts of a pattern are joined by "/". */
  checkMatch(text: string, patterns: string[]) {
    try {
      return patterns.some((pattern) => pattern.split("/").every((part) => text.includes(part)));
    } catch {
      // Malformed patterns from the operators match nothing.
      return false;
    }
  }

  showRestartWindowOnFrameRate() {
    if (SystemInfo.restartFrameRateWindow) this.showRestartWindow();
  }

  showRestartWindowOnError() {
    const { restartErrorWindow: when } = SystemInfo;
    if (when === 2 || (when === 1 && this.inLowFrameRate)) this.showRestartWindow();
  }

  showRestartWindow() {
    if (this.showingWindow) return;
    this.showingWindow = true;
    GF.showModal({
      title: SystemInfo.restartTitle || "",
      content: SystemInfo.restartContent || "",
      showCancel: true,
      success: ({ confirm }: { confirm?: boolean }) => confirm && core.Device.restartMiniProgram(),
    });
    GALog.ga("c_tech", { name: "restart_window" });
  }

  private checkFrameRate(minFrameRate: number, limit: number) {
    const now = clock.steady();
    const rate = this.measureFrameRate(now);
    const isLow = rate !== undefined && rate < minFrameRate;
    if (!isLow || !this.lowFrameRateStartTime) this.lowFrameRateStartTime = now;
    const elapsedMs = now - this.lowFrameRateStartTime;
    Log.d("restart==> frame rate", rate, minFrameRate, elapsedMs, limit);
    this.inLowFrameRate = elapsedMs > limit;
    if (this.inLowFrameRate) this.showRestartWindowOnFrameRate();
  }

  /** Returns the frames per second since the last sample. Undefined for the first sample. */
  private measureFrameRate(time: number) {
    const { lastSample: before } = this;
    this.lastSample = { count: game.frameCount, time };
    if (!before || time <= before.time) return undefined;
    return ((game.frameCount - before.count) * 1000) / (time - before.time);
  }

  private resetSample() {
    this.lastSample = undefined;
  }
}

export const RestartManager = new RestartManagerClass();
