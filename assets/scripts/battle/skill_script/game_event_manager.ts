import { EEventType } from "#scripts/battle/definitions/skill_enum";

const PAYLOAD_BYTES = 32;

/** Maximum number of events that one pass delivers, in case scripts trigger each other endlessly. */
const MAX_EVENTS_PER_PASS = 10_000;

/** An event with two keys that narrow it down, usually a unit's ID and a second number. */
export class GameEvent {
  /** The event's numbers, big-endian. Only set on a raised event. */
  _context: DataView | null = null;

  constructor(
    public _event_type: EEventType = EEventType.EEventType_Timer,
    public _event_key0 = 0,
    public _event_key1 = 0,
  ) {}

  /**
   * Returns the key of the event's handlers. It is only equal for events with the same type and the same two
   * numbers.
   */
  getEventKey(): string {
    return `${this._event_type}:${this._event_key0}:${this._event_key1}`;
  }

  /** Returns a copy without the event's numbers, so that the caller can reuse the original. */
  copy() {
    return new GameEvent(this._event_type, this._event_key0, this._event_key1);
  }
}

/** Called with the handler's owner and the handler. The result is ignored. */
export type HandlerFunction<Owner, Handler = BattleHandler> = (owner: Owner, handler: Handler) => unknown;

type Erased = HandlerFunction<unknown> | null;

/** A function that waits for a time or for an event. */
export class BattleHandler {
  /** Set by owners that look up their handlers by ID. */
  _handle_id = 0;
  /**
   * Order of creation of timers. With it, a pass recognizes the timers that were created during the pass, and
   * leaves them for the next one.
   */
  _order = 0;
  private isOpen = true;

  constructor(
    readonly _event_manager: GameEventManager,
    private readonly owner: unknown,
    private readonly action: Erased,
    private readonly onClose: Erased,
    /** The awaited event and, during a call, the event that has occurred. Null for timers. */
    public _event: GameEvent | null,
    readonly _due = 0,
  ) {}

  /** Removes the handler from the manager, then calls its close function, which runs only once. */
  close() {
    if (this.markClosed()) this.onClose?.(this.owner, this);
  }

  /** Called when a timer is due. */
  _expire() {
    this.markClosed();
    this.action?.(this.owner, this);
    this.onClose?.(this.owner, this);
  }

  _receive(event: GameEvent) {
    if (!this.isOpen) return;
    const ownEvent = this._event;
    this._event = event;
    try {
      this.action?.(this.owner, this);
    } finally {
      this._event = ownEvent;
    }
  }

  private markClosed() {
    if (!this.isOpen) return false;
    this.isOpen = false;
    this._event_manager._remove(this);
    return true;
  }
}

export type EventHandler = BattleHandler & { _event: GameEvent };

/** Called for every event handler that is added or removed. False prevents it from being added. */
export type RegistrationHook = (handler: EventHandler) => boolean;

/**
 * Timers and events of a battle. Timers fire once. Events wait until the owner has them delivered, so raising
 * one doesn't interrupt the caller, who writes the event's numbers afterwards.
 *
 * The order is fixed, because every random draw of a fight depends on it: timers by due time, then by
 * creation; events in the order in which they were raised.
 */
export class GameEventManager {
  /** 1 for the event types to which skills react immediately, through the event marker of their unit. */
  static _event_type: readonly number[] = [];

  static initEventManager() {
    GameEventManager._event_type = Array.from({ length: EEventType.EEventType_Max }, (_, type) =>
      type >= EEventType.EEventType_Attack && type <= EEventType.EEventType_UnCrited ? 1 : 0,
    );
  }

  // Initialize the class here, because fights also run without a booted client: on the server and in tests.
  static {
    GameEventManager.initEventManager();
  }

  _owner: unknown = null;
  /**
   * Current time in milliseconds. Only set in the manager that serves as the clock of fights, not in those of
   * the fields.
   */
  _time_now = 0;
  /**
   * Open handlers by event key. Lists are replaced, never changed, so that it is safe to iterate over them.
   */
  readonly _event_handlers = new Map<string, readonly EventHandler[]>();
  /** Number of handlers by event type. Most types have none, which saves building a key. */
  private readonly handlerCounts = new Array<number>(EEventType.EEventType_Max + 1).fill(0);
  /** Timers in order of due time. Most new ones are added at the end. */
  private readonly timers: BattleHandler[] = [];
  private nextTimerOrder = 0;
  private readonly raisedEvents: GameEvent[] = [];
  private onRegister: RegistrationHook | null = null;
  private onUnregister: RegistrationHook | null = null;

  initGameEventManager(owner: unknown, onRegister: RegistrationHook, onUnregister: RegistrationHook) {
    this._owner = owner;
    this.onRegister = onRegister;
    this.onUnregister = onUnregister;
  }

  isListenEvent(event: GameEvent): boolean {
    return this.handlerCounts[event._event_type] > 0 && this._event_handlers.has(event.getEventKey());
  }

  /** Queues the event and returns the buffer for its numbers; null if there is no handler for it. */
  raiseEvent(event: GameEvent): DataView | null {
    if (!this.isListenEvent(event)) return null;
    const raised = event.copy();
    raised._context = new DataView(new ArrayBuffer(PAYLOAD_BYTES));
    this.raisedEvents.push(raised);
    return raised._context;
  }

  /** Fires all timers that are due. A timer created in the process waits for the next pass. */
  raiseExpireEvent(now: number) {
    const limit = this.nextTimerOrder;
    for (let timer = this.findExpiredTimer(now, limit); timer; timer = this.findExpiredTimer(now, limit))
      timer._expire();
  }

  /** Delivers the raised events, and those that are raised in the process. */
  handleEvents() {
    let count = 0;
    try {
      while (count < this.raisedEvents.length && count < MAX_EVENTS_PER_PASS)
        this.deliver(this.raisedEvents[count++]);
    } finally {
      if (count > 0) this.raisedEvents.splice(0, count);
    }
  }

  _addTimer(timer: BattleHandler) {
    timer._order = this.nextTimerOrder++;
    const index = this.findInsertIndex(timer._due);
    if (index === this.timers.length) this.timers.push(timer);
    else this.timers.splice(index, 0, timer);
  }

  _addListener(handler: EventHandler) {
    if (this.onRegister && !this.onRegister(handler)) return false;
    const key = handler._event.getEventKey();
    this._event_handlers.set(key, [...(this._event_handlers.get(key) ?? []), handler]);
    this.handlerCounts[handler._event._event_type]++;
    return true;
  }

  _remove(handler: BattleHandler) {
    if (handler._event) this.removeListener(handler as EventHandler);
    else if (this.timers[0] === handler) this.timers.shift();
    else this.timers.splice(this.timers.indexOf(handler), 1);
  }

  private removeListener(handler: EventHandler) {
    const key = handler._event.getEventKey();
    const remaining = this._event_handlers.get(key)?.filter((other) => other !== handler);
    if (remaining?.length) this._event_handlers.set(key, remaining);
    else this._event_handlers.delete(key);
    this.handlerCounts[handler._event._event_type]--;
    this.onUnregister?.(handler);
  }

  private deliver(event: GameEvent) {
    for (const handler of this._event_handlers.get(event.getEventKey()) ?? []) handler._receive(event);
  }

  private findExpiredTimer(now: number, limit: number) {
    for (const timer of this.timers) {
      if (timer._due > now) return null;
      if (timer._order < limit) return timer;
    }
    return null;
  }

  /** Returns the index after all timers with the same due time, because they were created earlier. */
  private findInsertIndex(dueTime: number) {
    let low = 0;
    let high = this.timers.length;
    while (low < high) {
      const middle = (low + high) >> 1;
      if (this.timers[middle]._due > dueTime) high = middle;
      else low = middle + 1;
    }
    return low;
  }
}

/** Calls a function once, in the first pass at or after `dueTime`. To repeat, create a new timer. */
export function createTimeOutHandler<Owner>(
  manager: GameEventManager,
  dueTime: number,
  owner: Owner,
  onDue: HandlerFunction<Owner> | null,
  onClose: HandlerFunction<Owner> | null = null,
): BattleHandler {
  const timer = new BattleHandler(manager, owner, onDue as Erased, onClose as Erased, null, dueTime);
  manager._addTimer(timer);
  return timer;
}

/**
 * Calls a function for every later event with the same key. Returns null if the manager refuses the handler.
 */
export function createEventHandler<Owner>(
  manager: GameEventManager,
  event: GameEvent,
  owner: Owner,
  onEvent: HandlerFunction<Owner, EventHandler>,
  onClose: HandlerFunction<Owner, EventHandler> | null = null,
): EventHandler | null {
  const handler = new BattleHandler(manager, owner, onEvent as Erased, onClose as Erased, event.copy());
  return manager._addListener(handler as EventHandler) ? (handler as EventHandler) : null;
}
