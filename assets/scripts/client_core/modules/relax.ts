import { pendingLoads } from "#engine/pending_loads";
import { reportError, scheduler } from "#engine/scheduler";
import { screenReveal } from "#engine/screen_reveal";
import { core } from "./core_module";
import { getRelaxBudget } from "./relax_config";

/** Performs one task. Returns false if it was no longer needed. */
type TaskHandler<Task> = (task: Task) => unknown;

/** Spreads tasks over several frames. */
class RelaxQueue<Task> {
  private tasks: { task: Task; light: boolean }[] = [];
  private intervalSeconds = 0;
  private isDestroyed = false;

  constructor(
    readonly name: string,
    private readonly handler: TaskHandler<Task>,
    private readonly defaultBudget?: number,
    private readonly onDestroy?: () => void,
    /** Whether the tasks load something that screens show. If so, more run per frame while a screen waits. */
    private readonly servesScreens = false,
  ) {}

  /**
   * Adds a task. A light one, such as refreshing something that already exists, doesn't count towards the
   * maximum number of tasks per run.
   */
  addTask(task: Task, light = false) {
    // Ignore a late response, which may arrive after the screen that uses this queue was removed.
    if (this.isDestroyed) return;
    this.tasks.push({ task, light });
    if (this.servesScreens) pendingLoads.add(this);
    if (this.tasks.length === 1 && !scheduler.isScheduled(this, this.run)) this.begin();
  }

  clearTaskList() {
    this.tasks = [];
    pendingLoads.remove(this);
  }

  /** Sets the minimum number of seconds between two runs. */
  setInterval(seconds: number) {
    this.intervalSeconds = seconds;
    if (scheduler.isScheduled(this, this.run)) this.begin();
  }

  destroy() {
    this.isDestroyed = true;
    this.clearTaskList();
    scheduler.unschedule(this, this.run);
    this.onDestroy?.();
  }

  private begin() {
    scheduler.schedule(this, this.run, { interval: this.intervalSeconds });
  }

  private run(seconds: number) {
    let budgetLeft = getRelaxBudget(this.name, this.defaultBudget);
    if (this.servesScreens) budgetLeft *= screenReveal.getWorkFactor(seconds);
    // Tasks that the handler adds wait for the next run, even light ones.
    for (let waiting = this.tasks.length; waiting > 0; waiting--) {
      const next = this.tasks[0];
      if (!next || (budgetLeft <= 0 && !next.light)) break;
      this.tasks.shift();
      if (this.handle(next.task) && !next.light) budgetLeft--;
    }
    if (this.tasks.length > 0) return;
    scheduler.unschedule(this, this.run);
    pendingLoads.remove(this);
  }

  private handle(task: Task) {
    try {
      return this.handler(task) !== false;
    } catch (error) {
      reportError(error);
      return true;
    }
  }
}

export type { RelaxQueue };

export class RelaxModule {
  private readonly queues = new Map<string, Map<unknown, unknown>>();

  /**
   * Returns the queue for a name and handler. Each handler has its own, so that callers neither get each
   * other's tasks nor lose theirs when another queue is destroyed. `defaultBudget` is the maximum number of
   * tasks per run if the settings don't contain one.
   */
  getRelax<Task>(name: string, handler: TaskHandler<Task>, defaultBudget?: number, servesScreens?: boolean) {
    const queues = this.queues.get(name) ?? new Map<unknown, unknown>();
    const existing = queues.get(handler) as RelaxQueue<Task> | undefined;
    if (existing) return existing;
    const queue = new RelaxQueue(name, handler, defaultBudget, () => queues.delete(handler), servesScreens);
    this.queues.set(name, queues.set(handler, queue));
    return queue;
  }

  /** Creates a queue for one caller alone. */
  create<Task>(name: string, handler: TaskHandler<Task>) {
    return new RelaxQueue(name, handler);
  }
}

export const Relax = new RelaxModule();

core.setModule("Relax", Relax);

declare module "./core_module" {
  interface CoreServices {
    Relax: RelaxModule;
  }
}
