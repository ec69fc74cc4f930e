import type { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import { Log } from "#scripts/client_core/reports/log";
import { type AnyEvent, type EventArgs, FrameEvent } from "./event";

type Handler = (...args: unknown[]) => unknown;

interface Listener {
  handler: Handler;
  owner: object | undefined;
  once: boolean;
  isRemoved: boolean;
}

/**
 * An event bus. `trigger` calls the listeners in the order in which they were added, with their owner as
 * `this`. It returns after they have run, unless the event is throttled. If a listener throws, the error is
 * reported and the others still run. A listener that is removed in the meantime isn't called any more.
 */
export class NotifierCenter {
  /**
   * While true, throttled events reach their listeners once per frame, with the arguments of the last
   * trigger.
   */
  throttleEnable = false;
  /** Whether to keep the next trigger out of the info log. */
  nextNoInfoLog = false;

  // Listeners by event. The lists are replaced, never modified, so that a running trigger can continue to
  // loop over the old list.
  private listeners = new Map<string, readonly Listener[]>();
  private eventsByOwner = new Map<object, Set<string>>();
  private throttled = new Set<string>();
  private neverThrottled = new Set<string>();
  private unlogged = new Set<string>();
  private waiting = new Map<string, unknown[]>();

  constructor(readonly name = "Notifier") {}

  /** Returns the number of listeners, of one owner or in total. */
  count(owner?: object) {
    let count = 0;
    for (const list of this.listeners.values()) {
      count += owner ? list.filter((listener) => listener.owner === owner).length : list.length;
    }
    return count;
  }

  /** Whether a visible node listens to the event. */
  hasVisibleListener(event: AnyEvent) {
    const owners = (this.listeners.get(event) ?? []).map(({ owner }) => owner as { node?: Node } | undefined);
    return owners.some((owner) => owner?.node?.activeInHierarchy);
  }

  /** Adds a listener. The same handler of the same owner is only added once. */
  listen<Event extends AnyEvent, Owner extends object>(
    event: Event,
    handler: (this: Owner, ...args: EventArgs<Event>) => unknown,
    owner?: Owner,
    once = false,
  ) {
    if (!this.isNamed(event)) return;
    const list = this.listeners.get(event) ?? [];
    const existing = list.find((listener) => listener.handler === handler && listener.owner === owner);
    if (existing) {
      existing.once &&= once;
      return;
    }
    this.listeners.set(event, [...list, { handler: handler as Handler, owner, once, isRemoved: false }]);
    if (!owner) return;
    const events = this.eventsByOwner.get(owner);
    if (events) events.add(event);
    else this.eventsByOwner.set(owner, new Set([event]));
  }

  trigger<Event extends AnyEvent>(event: Event, ...args: EventArgs<Event>) {
    if (!this.isNamed(event)) return;
    if (DEBUG_MODEL && !this.nextNoInfoLog && !this.unlogged.has(event)) Log.i(this.name, event, ...args);
    this.nextNoInfoLog = false;
    if (this.throttleEnable && this.throttled.has(event) && !this.neverThrottled.has(event)) {
      if (this.waiting.size === 0) scheduler.once(this, this.deliverWaiting);
      this.waiting.set(event, args);
      return;
    }
    this.waiting.delete(event);
    this.deliver(event, args);
  }

  ignore<Owner extends object>(
    event: AnyEvent,
    handler: (this: Owner, ...args: never[]) => unknown,
    owner?: Owner,
  ) {
    this.remove(event, (listener) => listener.handler === handler && listener.owner === owner);
  }

  ignoreScope(owner: object) {
    for (const event of this.eventsByOwner.get(owner) ?? []) {
      this.remove(event, (listener) => listener.owner === owner);
    }
  }

  setThrottles(events: AnyEvent | AnyEvent[], on = true) {
    mark(this.throttled, events, on);
  }

  /** Excludes an event from throttling, because each of its triggers carries something new. */
  setThrottlesFilter(event: AnyEvent, on = true) {
    mark(this.neverThrottled, event, on);
  }

  setIgnoreInfoLog(events: AnyEvent[], on = true) {
    mark(this.unlogged, events, on);
  }

  closeEventLog(event: AnyEvent) {
    this.unlogged.add(event);
  }

  private deliver(event: string, args: unknown[]) {
    for (const listener of this.listeners.get(event) ?? []) {
      if (listener.isRemoved) continue;
      if (listener.once) this.remove(event, (other) => other === listener);
      try {
        listener.handler.apply(listener.owner, args);
      } catch (error) {
        reportException(this.name, `a listener of ${event} failed:`, error, event);
      }
    }
  }

  private deliverWaiting() {
    const pendingEvents = [...this.waiting];
    this.waiting.clear();
    for (const [event, args] of pendingEvents) this.deliver(event, args);
  }

  private remove(event: string, matches: (listener: Listener) => boolean) {
    const list = this.listeners.get(event);
    if (!list) return;
    const remainingListeners: Listener[] = [];
    const removedListeners: Listener[] = [];
    for (const listener of list) (matches(listener) ? removedListeners : remainingListeners).push(listener);
    if (remainingListeners.length > 0) this.listeners.set(event, remainingListeners);
    else this.listeners.delete(event);
    for (const listener of removedListeners) {
      listener.isRemoved = true;
      if (listener.owner && !remainingListeners.some((other) => other.owner === listener.owner)) {
        this.removeOwnerEvent(listener.owner, event);
      }
    }
  }

  private removeOwnerEvent(owner: object, event: string) {
    const events = this.eventsByOwner.get(owner);
    events?.delete(event);
    if (events?.size === 0) this.eventsByOwner.delete(owner);
  }

  /**
   * Whether an event's name is defined. Names are undefined until the module that declares them has loaded.
   */
  private isNamed(event: string | undefined) {
    if (event) return true;
    Log.e(this.name, "the event name is undefined", new Error("Is the module that declares it loaded?"));
    return false;
  }
}

function mark(marked: Set<string>, events: string | string[], on: boolean) {
  for (const event of [events].flat()) {
    if (on) marked.add(event);
    else marked.delete(event);
  }
}

/** The bus for the whole program. */
export const Notifier = new NotifierCenter();

/** Logs a caught error and reports it with `ON_GAME_EXCEPTION`. */
export function reportException(tag: string, what: string, error: unknown, event?: string) {
  Log.e(tag, what, error);
  // Don't trigger the event for an error in one of its own listeners, because that listener would fail again.
  if (event === FrameEvent.ON_GAME_EXCEPTION) return;
  Notifier.trigger(
    FrameEvent.ON_GAME_EXCEPTION,
    error instanceof Error ? error : { message: String(error), stack: "" },
  );
}
