/** When and how often a callback is called. Without `repeat`, it is called until it is unscheduled. */
export interface ScheduleOptions {
  /** Seconds between two calls. 0 calls in every frame, with the seconds since the last frame. */
  interval?: number;
  /** Total number of calls. */
  repeat?: number;
  /** Seconds before the first call, instead of the first interval. */
  delay?: number;
}

type Callback = (seconds: number) => void;

interface Entry {
  owner: object;
  callback: Callback;
  interval: number;
  callsLeft: number;
  secondsLeft: number;
  /** Step in which the entry was created. The entry doesn't run before the next step. */
  createdInStep: number;
  isRemoved: boolean;
}

/**
 * Timers by owner, advanced by the seconds of each frame. An owner has one entry per callback: scheduling a
 * callback again replaces its entry.
 */
export class Scheduler {
  paused = false;
  private entries: Entry[] = [];
  private byOwner = new Map<object, Map<Callback, Entry>>();
  private stepCount = 0;

  get size() {
    let count = 0;
    for (const ownerEntries of this.byOwner.values()) count += ownerEntries.size;
    return count;
  }

  schedule(owner: object, callback: Callback, options: ScheduleOptions = {}) {
    const { interval = 0, repeat = Number.POSITIVE_INFINITY, delay } = options;
    this.unschedule(owner, callback);
    // Ignore destroyed owners: a response that arrives after its screen was destroyed must not start timers
    // for it.
    if (repeat <= 0 || (owner as { isValid?: boolean }).isValid === false) return;
    const entry: Entry = {
      owner,
      callback,
      interval,
      callsLeft: repeat,
      secondsLeft: delay ?? interval,
      createdInStep: this.stepCount,
      isRemoved: false,
    };
    const ownerEntries = this.byOwner.get(owner);
    if (ownerEntries) ownerEntries.set(callback, entry);
    else this.byOwner.set(owner, new Map([[callback, entry]]));
    this.entries.push(entry);
  }

  once(owner: object, callback: Callback, delay = 0) {
    this.schedule(owner, callback, { repeat: 1, delay });
  }

  /** Resolves after this many seconds. */
  wait(seconds: number) {
    return new Promise<void>((resolve) => this.once({}, () => resolve(), seconds));
  }

  isScheduled(owner: object, callback: Callback) {
    return this.byOwner.get(owner)?.has(callback) ?? false;
  }

  /** Seconds between two calls, for a callback that repeats until it is unscheduled; otherwise undefined. */
  getInterval(owner: object, callback: Callback) {
    const entry = this.byOwner.get(owner)?.get(callback);
    return entry?.callsLeft === Number.POSITIVE_INFINITY ? entry.interval : undefined;
  }

  unschedule(owner: object, callback: Callback) {
    const ownerEntries = this.byOwner.get(owner);
    const entry = ownerEntries?.get(callback);
    if (!ownerEntries || !entry) return;
    entry.isRemoved = true;
    ownerEntries.delete(callback);
    if (ownerEntries.size === 0) this.byOwner.delete(owner);
  }

  unscheduleAll(owner: object) {
    const ownerEntries = this.byOwner.get(owner);
    if (!ownerEntries) return;
    for (const entry of ownerEntries.values()) entry.isRemoved = true;
    this.byOwner.delete(owner);
  }

  step(seconds: number) {
    if (this.paused) return;
    this.stepCount++;
    let removedCount = 0;
    // Iterate by index, which stays valid because callbacks can only append to the list.
    for (let i = 0; i < this.entries.length; i++) {
      const entry = this.entries[i];
      if (!entry.isRemoved && entry.createdInStep < this.stepCount) this.advance(entry, seconds);
      if (entry.isRemoved) removedCount++;
    }
    if (removedCount > 0) this.entries = this.entries.filter((entry) => !entry.isRemoved);
  }

  private advance(entry: Entry, seconds: number) {
    entry.secondsLeft -= seconds;
    // Tolerate rounding errors, so that 30 steps of 1/30 make one second and don't need another frame.
    if (entry.interval === 0) {
      if (entry.secondsLeft <= 1e-9) this.fire(entry, seconds);
      return;
    }
    while (!entry.isRemoved && entry.secondsLeft <= 1e-9) {
      entry.secondsLeft += entry.interval;
      this.fire(entry, entry.interval);
    }
  }

  private fire(entry: Entry, seconds: number) {
    if (--entry.callsLeft <= 0) this.unschedule(entry.owner, entry.callback);
    try {
      entry.callback.call(entry.owner, seconds);
    } catch (error) {
      reportError(error);
    }
  }
}

/** Handles the errors of callbacks, so that a broken timer stops neither the frame nor other timers. */
let errorHandler: (error: unknown) => void = (error) => console.error(error);

export function reportError(error: unknown) {
  errorHandler(error);
}

/** Replaces the handler of uncaught errors and returns the previous one. */
export function setErrorHandler(handler: (error: unknown) => void) {
  const before = errorHandler;
  errorHandler = handler;
  return before;
}

export const scheduler = new Scheduler();
