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
  /** Seconds in which the bar advances for the task. */
  progressTime?: number;
  /** The task's share of the whole bar, in points of 100. */
  progressRate?: number;
  /** How often it begins again by itself before it asks the player. */
  retryTimes?: number;
  /** Numbers of the analytics lines for its start, its success and its failure. */
  biEvents?: [start: number, success: number, failure: number];
  progressParams?: Record<string, unknown>;
}

/** What an error says, fit for analytics: without the values of tokens and their like. */
export function reasonOf(error: unknown): string {
  if (error instanceof Error) return error.message;
  if (typeof error === "string" && error) return error;
  return error ? JSON.stringify(error, maskSecret) : "no reason given";
}

/**
 * One step on the way into the game. Subclasses call the base's version of every hook. A task that failed stays
 * the current one: it begins again by its own `onStart`, or leaves that to the player.
 */
export class LoadtaskBase {
  /** Its name in logs, and in analytics. */
  _TAG = "Loadtask";
  _gaTag = "";
  /** Text keys for the line below the bar, one after the other. */
  _tips: string[] = [];
  /** Seconds after which `onTimeout` runs. */
  timeout: number | undefined = undefined;
  _retryTimes: number;
  /** The queue that runs the task; none when it runs alone. */
  _taskManager: LoadtaskManager | undefined = undefined;
  /** Its last step was taken: where several ways lead there, the first one counts. */
  handleSucced = false;

  readonly progressTime: number;
  readonly progressRate: number;
  readonly progressParams: Record<string, unknown> | undefined;
  private readonly biEvents: LoadtaskOptions["biEvents"];
  private readonly timer = new Timeout();
  private readonly reported = new Set<string>();
  private dropped = false;

  constructor(options: LoadtaskOptions = {}) {
    this.progressTime = options.progressTime ?? 0;
    this.progressRate = options.progressRate ?? 0;
    this.progressParams = options.progressParams;
    this._retryTimes = options.retryTimes ?? 0;
    this.biEvents = options.biEvents;
  }

  onStart() {
    // A task that fails and begins again at once must not put its time-out off for ever.
    if (this.timeout && !this.timer.pending) this.timer.start(this.timeout, () => this.onTimeout());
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

  /** A service that the task called has failed. Whoever waits for the task hears of it the same way. */
  onError(error?: unknown) {
    Log.w(this._TAG, "onError", reasonOf(error));
    this.onFailed(error);
  }

  onTimeout() {
    this._onFailed("timeout");
  }

  clearTimeout() {
    this.timer.cancel();
  }

  /** Reports a failure, each cause once: some tasks begin again every few seconds. */
  _onFailed(error?: unknown) {
    const reason = reasonOf(error);
    if (this.reported.has(reason)) return;
    this.reported.add(reason);
    GALog.ga(GAEvent.c_loadtask, { name: this._gaTag, stage: GAPropValue.failed, err_msg: reason });
    if (this.biEvents) GALog.stat(this.biEvents[2]);
  }

  /** The task's queue gave way to another one: nothing that it still waits for may come to anything. */
  drop() {
    this.dropped = true;
    this._taskManager = undefined;
    this.clearTimeout();
    scheduler.unscheduleAll(this);
    Notifier.ignoreScope(this);
  }

  /** The function for an answer that may come after the task's queue is gone. */
  protected safeCall<Args extends unknown[]>(callback: (this: this, ...args: Args) => void) {
    return (...args: Args) => {
      if (!this.dropped) callback.apply(this, args);
    };
  }

  /** A line on the testers' console. */
  protected print(line: string) {
    ConsoleTool.print("登录进度", line);
  }
}
