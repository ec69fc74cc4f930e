import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { LaunchScreen } from "./launch_screen";

/** Progress of a load task that has started. */
export interface TaskProgress {
  /** Seconds that the bar takes to advance for the task. */
  progressTime: number;
  /** The task's share of the whole bar, in percent. */
  progressRate: number;
  /** Text keys for the line below the bar, shown one after another. */
  tips?: string[];
}

declare module "#scripts/global/definitions/event_payloads" {
  interface Payloads {
    TaskProgress: TaskProgress;
  }
}

interface QueuedTask extends TaskProgress {
  /**
   * Number of times that the tip was updated, up to `MAX_DOTS`. Selects the next tip. After the last one, it
   * is the number of dots behind the first tip.
   */
  idx: number;
}

/** Sum of the shares when the bar is full. */
const FULL_SHARE = 100;
const MAX_DOTS = 6;
/** Seconds for which a full bar stays before it starts again. */
const FULL_BAR_SECONDS = 0.3;

/**
 * Shows the progress of the load tasks. While a task takes longer than expected, the bar repeatedly advances
 * by its share, slightly slower each time.
 */
export abstract class LoginProgress extends LaunchScreen {
  private _nowProgressRate = 0;
  private progressQueue: QueuedTask[] = [];
  private isTaskEnd = false;
  /** Whether the bar is moving. */
  private handleTag = false;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.ON_LOADTASK_PROGRESS, this.onTaskProgress, this);
    Notifier.listen(GameEventType.ON_LOADTASK_RESET, this.onTaskReset, this);
    Notifier.listen(GameEventType.ON_LOADTASK_END, this.onTaskEnd, this);
  }

  onTaskProgress({ progressTime, progressRate, tips = [] }: TaskProgress) {
    const entry = { progressTime, progressRate, tips: [...tips], idx: 0 };
    this.progressQueue.push(entry);
    if (this.progressQueue.length === 1) this.handleProgress();
    else this.updateTip(entry);
  }

  onTaskReset() {
    this._nowProgressRate = 0;
  }

  onTaskEnd() {
    this.progressQueue = [];
    this.isTaskEnd = true;
    this.progressBar.setProgressTo(FULL_SHARE, 0.1, this.showPercent);
  }

  private handleProgress() {
    if (this.handleTag) return;
    this.handleTag = true;
    const [entry] = this.progressQueue;
    if (this.progressQueue.length === 1) this.updateTip(entry);
    const seconds = entry.progressTime;
    // The last step repeats until the next task starts, 10% slower each time. Without a duration, it would
    // repeat in every frame.
    entry.progressTime = seconds * 1.1 || 1;
    this._nowProgressRate += entry.progressRate;
    const target = this._nowProgressRate / FULL_SHARE;
    this.progressBar.setProgressTo(target, seconds, this.showPercent);
    this.scheduleOnce(
      target < 1 ? this.endStep : () => this.scheduleOnce(this.restartBar, FULL_BAR_SECONDS),
      seconds,
    );
  }

  private restartBar() {
    // After the last task, the bar stays full until the hall opens.
    if (!this.isTaskEnd) {
      this._nowProgressRate = 0;
      this.progressBar.setProgressTo(0, 0, this.showPercent);
    }
    this.endStep();
  }

  private endStep() {
    this.handleTag = false;
    if (this.isTaskEnd || this.progressQueue.length === 0) return;
    if (this.progressQueue.length > 1) this.progressQueue.shift();
    this.handleProgress();
  }

  private updateTip(entry: QueuedTask) {
    const { tips = [], idx } = entry;
    if (tips.length === 0) return;
    this.tipLabel.text = tips[idx] ?? tips[0] + ".".repeat(idx);
    entry.idx = Math.min(idx + 1, MAX_DOTS);
  }
}
