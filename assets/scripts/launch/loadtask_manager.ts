import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier, reportException } from "#scripts/client_core/events/notifier";
import "#scripts/global/definitions/game_event";
import type { LoadtaskBase } from "./loadtask_base";

export type TaskFactory = () => LoadtaskBase;

/**
 * Runs load tasks one after another. Each task is created when its turn comes, because some depend on the
 * results of earlier ones.
 */
export class LoadtaskManager {
  /** Number of times that a task has gone back to the previous one. Counted by the tasks. */
  retryTimes = 0;
  private readonly tasks: LoadtaskBase[] = [];
  private index = 0;
  private isPaused = false;
  /** Index of the task that starts on `resume`, if the queue has reached it during the pause. */
  private nextIndex: number | undefined = undefined;

  constructor(
    private readonly factories: readonly TaskFactory[],
    private readonly onComplete: () => void,
  ) {}

  start() {
    Notifier.trigger(FrameEvent.ON_LOADTASK_RESET);
    this.goTo(0);
  }

  /** Goes back to the previous task, and continues from there. */
  pre() {
    // Reset the bar, because it has already counted both tasks.
    Notifier.trigger(FrameEvent.ON_LOADTASK_RESET);
    this.goTo(Math.max(0, this.index - 1));
  }

  onTaskSuccess(task: LoadtaskBase) {
    if (task === this.tasks[this.index]) this.goTo(this.index + 1);
  }

  /** Prevents further tasks from starting until `resume`. */
  pause() {
    this.isPaused = true;
  }

  resume() {
    this.isPaused = false;
    const { nextIndex } = this;
    this.nextIndex = undefined;
    if (nextIndex !== undefined) this.goTo(nextIndex);
  }

  drop() {
    this.pause();
    for (const task of this.tasks) task.drop();
  }

  private goTo(index: number) {
    if (this.isPaused) {
      this.nextIndex = index;
      return;
    }
    this.index = index;
    if (index < this.factories.length) this.run(index);
    else this.onComplete();
  }

  private run(index: number) {
    this.tasks[index] ??= this.factories[index]();
    const task = this.tasks[index];
    task._taskManager = this;
    const { progressTime, progressRate, _tips: tips } = task;
    Notifier.trigger(FrameEvent.ON_LOADTASK_PROGRESS, { progressTime, progressRate, tips });
    try {
      task.onStart();
    } catch (error) {
      reportException(task._TAG, "onStart failed:", error);
      task.onError(error);
    }
  }
}
