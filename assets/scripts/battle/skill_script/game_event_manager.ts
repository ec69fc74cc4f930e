import { EEventType } from "#scripts/battle/facts/skill_enum";

const PAYLOAD_BYTES = 32;

/** Scripts whose events raise each other for ever get no further than this in one pass. */
const MAX_EVENTS_PER_PASS = 10_000;

/** Something that happened, narrowed down by two keys: as a rule a unit's id and a second number. */
export class GameEvent {
  /** The event's numbers, big-endian. Only an event that has been raised carries them. */
  _context: DataView | null = null;

  constructor(
    public _event_type: EEventType = EEventType.EEventType_Timer,
    public _event_key0 = 0,
    public _event_key1 = 0,
  ) {}

  /** Equal for two events exactly when their type and both keys are. */
  getEventKey(): string {
    return `${this._event_type}:${this._event_key0}:${this._event_key1}`;
  }

  /** The raiser may go on to use its own event for something else. */
  copy() {
    return new GameEvent(this._event_type, this._event_key0, this._event_key1);
  }
}

/** Called with the owner of the handler and the handler itself. What it answers interests nobody. */
export type HandlerFunction<Owner, Handler = BattleHandler> = (owner: Owner, handler: Handler) => unknown;

type Erased = HandlerFunction<unknown> | null;

/** A function that waits on a manager: for a time, or for an event. */
export class BattleHandler {
  /** Room for whoever keeps an index of handlers. */
  _handle_id = 0;
  /** Among timers that are due together the first one made goes first. */
  _order = 0;
  private open = true;

  constructor(
    readonly _event_manager: GameEventManager,
    private readonly owner: unknown,
    private readonly action: Erased,
    private readonly onClose: Erased,
    /** What it listens to and, while it is called, the event that has come. A timer has none. */
    public _event: GameEvent | null,
    readonly _due = 0,
  ) {}

  /** However a handler ends, its close function runs once, after the handler has left the manager. */
  close() {
    if (this.end()) this.onClose?.(this.owner, this);
  }

  /** The time of a timer has come. */
  _expire() {
    this.end();
    this.action?.(this.owner, this);
    this.onClose?.(this.owner, this);
  }

  _receive(event: GameEvent) {
    if (!this.open) return;
    const own = this._event;
    this._event = event;
    try {
      this.action?.(this.owner, this);
    } finally {
      this._event = own;
    }
  }

  private end() {
    if (!this.open) return false;
    this.open = false;
    this._event_manager._remove(this);
    return true;
  }
}

/** A handler for events. */
export type EventHandler = BattleHandler & { _event: GameEvent };

/** Told of every event handler that comes or goes. One that it refuses is not registered. */
export type RegistrationHook = (handler: EventHandler) => boolean;

/**
 * Time and news of a battle: one-shot timers, and events that wait until the owner has them delivered. Who
 * raises an event goes on undisturbed, and writes its numbers after raising it.
 *
 * The order is fixed, because every random draw of a fight hangs on it: timers by the time they are due, then
 * as they were made; events as they were raised.
 */
export class GameEventManager {
  /** 1 for the types to which a skill reacts at once, through the event marker of its unit. */
  static _event_type: readonly number[] = [];

  static initEventManager() {
    GameEventManager._event_type = Array.from({ length: EEventType.EEventType_Max }, (_, type) =>
      type >= EEventType.EEventType_Attack && type <= EEventType.EEventType_UnCrited ? 1 : 0,
    );
  }

  // Fights also run where nobody boots the client: in the services and in tests.
  static {
    GameEventManager.initEventManager();
  }

  _owner: unknown = null;
  /** Written by the fight clock, into the global manager only. */
  _time_now = 0;
  /** Event key to open handlers. A list is replaced, never changed, so that it can be walked in peace. */
  readonly _event_handlers = new Map<string, readonly EventHandler[]>();
  /** Handlers by event type: most types have none, which is known without building a key. */
  private readonly listeners = new Array<number>(EEventType.EEventType_Max + 1).fill(0);
  /** The next one first: most new ones go to the end. */
  private readonly timers: BattleHandler[] = [];
  private timersMade = 0;
  private readonly raised: GameEvent[] = [];
  private onRegister: RegistrationHook | null = null;
  private onUnregister: RegistrationHook | null = null;

  initGameEventManager(owner: unknown, onRegister: RegistrationHook, onUnregister: RegistrationHook) {
    this._owner = owner;
    this.onRegister = onRegister;
    this.onUnregister = onUnregister;
  }

  isListenEvent(event: GameEvent): boolean {
    return this.listeners[event._event_type] > 0 && this._event_handlers.has(event.getEventKey());
  }

  /** Queues the event and returns the place for its numbers; nothing when nobody listens. */
  raiseEvent(event: GameEvent): DataView | null {
    if (!this.isListenEvent(event)) return null;
    const raised = event.copy();
    raised._context = new DataView(new ArrayBuffer(PAYLOAD_BYTES));
    this.raised.push(raised);
    return raised._context;
  }

  /** Fires every timer that is due by now. One that is made meanwhile waits for the next pass. */
  raiseExpireEvent(now: number) {
    const made = this.timersMade;
    for (let timer = this.findExpired(now, made); timer; timer = this.findExpired(now, made)) timer._expire();
  }

  /** Delivers what was raised, and what is raised by that. */
  handleEvents() {
    let count = 0;
    try {
      while (count < this.raised.length && count < MAX_EVENTS_PER_PASS) this.deliver(this.raised[count++]);
    } finally {
      if (count > 0) this.raised.splice(0, count);
    }
  }

  _addTimer(timer: BattleHandler) {
    timer._order = this.timersMade++;
    const place = this.findPlace(timer._due);
    if (place === this.timers.length) this.timers.push(timer);
    else this.timers.splice(place, 0, timer);
  }

  _addListener(handler: EventHandler) {
    if (this.onRegister && !this.onRegister(handler)) return false;
    const key = handler._event.getEventKey();
    this._event_handlers.set(key, [...(this._event_handlers.get(key) ?? []), handler]);
    this.listeners[handler._event._event_type]++;
    return true;
  }

  _remove(handler: BattleHandler) {
    if (handler._event) this.removeListener(handler as EventHandler);
    else if (this.timers[0] === handler) this.timers.shift();
    else this.timers.splice(this.timers.indexOf(handler), 1);
  }

  private removeListener(handler: EventHandler) {
    const key = handler._event.getEventKey();
    const left = this._event_handlers.get(key)?.filter((other) => other !== handler);
    if (left?.length) this._event_handlers.set(key, left);
    else this._event_handlers.delete(key);
    this.listeners[handler._event._event_type]--;
    this.onUnregister?.(handler);
  }

  private deliver(event: GameEvent) {
    for (const handler of this._event_handlers.get(event.getEventKey()) ?? []) handler._receive(event);
  }

  private findExpired(now: number, made: number) {
    for (const timer of this.timers) {
      if (timer._due > now) return null;
      if (timer._order < made) return timer;
    }
    return null;
  }

  /** Behind those that are due at the same time: they were made earlier. */
  private findPlace(due: number) {
    let low = 0;
    let high = this.timers.length;
    while (low < high) {
      const middle = (low + high) >> 1;
      if (this.timers[middle]._due > due) high = middle;
      else low = middle + 1;
    }
    return low;
  }
}

/** Calls a function once, on the first pass whose time has reached `due`. To repeat, it makes a new timer. */
export function createTimeOutHandler<Owner>(
  manager: GameEventManager,
  due: number,
  owner: Owner,
  onDue: HandlerFunction<Owner> | null,
  onClose: HandlerFunction<Owner> | null = null,
): BattleHandler {
  const timer = new BattleHandler(manager, owner, onDue as Erased, onClose as Erased, null, due);
  manager._addTimer(timer);
  return timer;
}

/** Calls a function for every later event with the same key; nothing when the manager refuses it. */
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
