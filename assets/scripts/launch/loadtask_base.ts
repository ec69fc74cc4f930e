import { scheduler } from "#engine/scheduler";
import { ConsoleTool } from "#scripts/client_core/debug/console_tool";
import { Notifier } from "#scripts/client_core/events/notifier";
import { maskSecret } from "#scripts/client_core/modules/secrets";
import { GAEvent, GAPropValue } from "#scripts/client_core/reports/ga_event";
import { GALog } from "#scripts/client_core/reports/ga_log";
import { Log } from "#scripts/client_core/reports/log";
import type { LoadtaskManager } from "./loadtask_manager";
import { Timeout } from "./timeout";

export interface LoadtaskOptions {
  /** Seconds that the progress bar takes to advance for the task. */
  progressTime?: number;
  /** The task's share of the progress bar, in percent. */
  progressRate?: number;
  /** Number of automatic retries before the player is asked. */
  retryTimes?: number;
  /** Numbers of the analytics events for start, success and failure. */
  biEvents?: [start: number, success: number, failure: number];
  progressParams?: Record<string, unknown>;
}

/** Returns the text of an error for analytics. Tokens and other secrets in an object are masked. */
export function getErrorText(error: unknown): string {
  if (error instanceof Error) return error.message;
  if (typeof error === "string" && error) return error;
  return error ? JSON.stringify(error, maskSecret) : "no reason given";
}

/**
 * One step of the launch. Overridden hooks have to call the base class. A failed task stays the current one.
 * It restarts itself with `onStart`, or leaves that to the player.
 */
export class LoadtaskBase {
  /** Name in logs. */
  _TAG = "Loadtask";
  /** Name in analytics. */
  _gaTag = "";
  /** Text keys for the line below the progress bar, shown one after another. */
  _tips: string[] = [];
  /** Seconds after which `onTimeout` runs. */
  timeout: number | undefined = undefined;
  _retryTimes: number;
  /** The queue that runs the task. Undefined if the task runs alone. */
  _taskManager: LoadtaskManager | undefined = undefined;
  /** Whether the task's last step has run. Several events can trigger it, but only the first one counts. */
  handleSucced = false;

  readonly progressTime: number;
  readonly progressRate: number;
  readonly progressParams: Record<string, unknown> | undefined;
  private readonly biEvents: LoadtaskOptions["biEvents"];
  private readonly timer = new Timeout();
  private readonly reportedReasons = new Set<string>();
  private isDropped = false;

  constructor(options: LoadtaskOptions = {}) {
    this.progressTime = options.progressTime ?? 0;
    this.progressRate = options.progressRate ?? 0;
    this.progressParams = options.progressParams;
    this._retryTimes = options.retryTimes ?? 0;
    this.biEvents = options.biEvents;
  }

  onStart() {
    // Don't restart the timeout, because a task that fails and restarts immediately would never reach it.
    if (this.timeout && !this.timer.isPending) this.timer.start(this.timeout, () => this.onTimeout());
    if (this.biEvents) GALog.stat(this.biEvents[0]);
  }

  onSuccess() {
    this.clearTimeout();
    if (this.biEvents) GALog.stat(this.biEvents[1]);
    this._taskManager?.onTaskSuccess(this);
  }

  onFailed(error?: unknown) {
    this._onFailed(error);
  }

  /** Handles the failure of a service that the task uses, like a failure of the task itself. */
  onError(error?: unknown) {
    Log.w(this._TAG, "onError", getErrorText(error));
    this.onFailed(error);
  }

  onTimeout() {
    this._onFailed("timeout");
  }

  clearTimeout() {
    this.timer.cancel();
  }

  /** Reports a failure. Each cause is only reported once, because some tasks restart every few seconds. */
  _onFailed(error?: unknown) {
    const reason = getErrorText(error);
    if (this.reportedReasons.has(reason)) return;
    this.reportedReasons.add(reason);
    GALog.ga(GAEvent.c_loadtask, { name: this._gaTag, stage: GAPropValue.failed, err_msg: reason });
    if (this.biEvents) GALog.stat(this.biEvents[2]);
  }

  /**
   * Makes the task ignore everything that it is still waiting for. Called when its queue is removed or
   * replaced.
   */
  drop() {
    this.isDropped = true;
    this._taskManager = undefined;
    this.clearTimeout();
    scheduler.unscheduleAll(this);
    Notifier.ignoreScope(this);
  }

  /** Wraps a callback so that calls are ignored once the task has been dropped. */
  protected safeCall<Args extends unknown[]>(callback: (this: this, ...args: Args) => void) {
    return (...args: Args) => {
      if (!this.isDropped) callback.apply(this, args);
    };
  }

  /** Prints a line on the testers' console. */
  protected print(line: string) {
    ConsoleTool.print("登录进度", line);
  }
}
