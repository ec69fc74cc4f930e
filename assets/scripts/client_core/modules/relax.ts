import { arrivals } from "#engine/arrivals";
import { curtain } from "#engine/curtain";
import { reportError, scheduler } from "#engine/scheduler";
import { core } from "./core_module";
import { getRelaxBudget } from "./relax_config";

/** Does one task. False tells that there was nothing to do for it any more. */
type TaskHandler<Task> = (task: Task) => unknown;

/** Spreads tasks over frames, so that no frame does them all. */
class RelaxQueue<Task> {
  private tasks: { task: Task; light: boolean }[] = [];
  private spacing = 0;
  private destroyed = false;

  constructor(
    readonly name: string,
    private readonly handler: TaskHandler<Task>,
    private readonly count?: number,
    private readonly onDestroy?: () => void,
    /** Brings what screens show, and does more of it in a frame when they wait for it. */
    private readonly servesScreens = false,
  ) {}

  /** A light task, such as refreshing what is there already, takes nothing from a run's budget. */
  addTask(task: Task, light = false) {
    // A late answer may come when the screen that works here is gone.
    if (this.destroyed) return;
    this.tasks.push({ task, light });
    if (this.servesScreens) arrivals.expect(this);
    if (this.tasks.length === 1 && !scheduler.isScheduled(this, this.run)) this.begin();
  }

  clearTaskList() {
    this.tasks = [];
    arrivals.end(this);
  }

  /** Keeps the runs at least so many seconds apart. */
  setInterval(seconds: number) {
    this.spacing = seconds;
    if (scheduler.isScheduled(this, this.run)) this.begin();
  }

  destroy() {
    this.destroyed = true;
    this.clearTaskList();
    scheduler.unschedule(this, this.run);
    this.onDestroy?.();
  }

  private begin() {
    scheduler.schedule(this, this.run, { interval: this.spacing });
  }

  private run(seconds: number) {
    let left = getRelaxBudget(this.name, this.count);
    if (this.servesScreens) left *= curtain.pace(seconds);
    // Tasks that the handler adds wait for the next run, also when they are light.
    for (let waiting = this.tasks.length; waiting > 0; waiting--) {
      const next = this.tasks[0];
      if (!next || (left <= 0 && !next.light)) break;
      this.tasks.shift();
      if (this.handle(next.task) && !next.light) left--;
    }
    if (this.tasks.length > 0) return;
    scheduler.unschedule(this, this.run);
    arrivals.end(this);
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
   * The queue of this handler under the name. Each handler has its own, so no caller gets another's tasks or
   * loses its own when another is done. `count` is the budget when the settings name none.
   */
  getRelax<Task>(name: string, handler: TaskHandler<Task>, count?: number, servesScreens?: boolean) {
    const queues = this.queues.get(name) ?? new Map<unknown, unknown>();
    const known = queues.get(handler) as RelaxQueue<Task> | undefined;
    if (known) return known;
    const queue = new RelaxQueue(name, handler, count, () => queues.delete(handler), servesScreens);
    this.queues.set(name, queues.set(handler, queue));
    return queue;
  }

  /** A queue for one caller alone. */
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
