import { describe, expect, it } from "vitest";
import { EEventType } from "#scripts/battle/definitions/skill_enum";
import {
  createEventHandler,
  createTimeOutHandler,
  GameEvent,
  GameEventManager,
} from "#scripts/battle/skill_script/game_event_manager";

const { EEventType_UnitDead, EEventType_FieldDead, EEventType_EnterFight } = EEventType;

function setUp() {
  const manager = new GameEventManager();
  const log: string[] = [];
  return {
    manager,
    log,
    addTimer: (name: string, due: number, then?: () => void) =>
      createTimeOutHandler(manager, due, name, (owner) => {
        log.push(owner);
        then?.();
      }),
    listen: (name: string, event: GameEvent, then?: () => void) =>
      createEventHandler(manager, event, name, (owner) => {
        log.push(owner);
        then?.();
      }),
    take: () => log.splice(0),
  };
}

describe("timers", () => {
  it("fire once, ordered by the time they are due, then by creation", () => {
    const { manager, addTimer, take } = setUp();
    for (const [name, due] of Object.entries({ late: 900, b: 500, first: 100, c: 500, next: 1000 })) {
      addTimer(name, due);
    }
    manager.raiseExpireEvent(999);
    expect(take()).toEqual(["first", "b", "c", "late"]);
    manager.raiseExpireEvent(1000);
    manager.raiseExpireEvent(2000);
    expect(take()).toEqual(["next"]);
  });

  it("can create and close others while they fire, but a new one waits for the next pass", () => {
    const { manager, addTimer, take } = setUp();
    const closed = addTimer("closed", 20);
    addTimer("first", 10, () => {
      closed.close();
      addTimer("new", 5);
    });
    addTimer("last", 30);
    manager.raiseExpireEvent(100);
    expect(take()).toEqual(["first", "last"]);
    manager.raiseExpireEvent(100);
    expect(take()).toEqual(["new"]);
  });

  it("call their close function once, however they end", () => {
    const { manager, log } = setUp();
    const make = (name: string) =>
      createTimeOutHandler(manager, 10, name, null, (owner, handler) => {
        log.push(owner);
        handler.close();
      });
    make("closed").close();
    const expired = make("expired");
    manager.raiseExpireEvent(10);
    expired.close();
    expect(log).toEqual(["closed", "expired"]);
  });

  it("aren't lost when one of them fails", () => {
    const { manager, addTimer, take } = setUp();
    addTimer("broken", 10, () => {
      throw new Error("broken");
    });
    addTimer("sound", 20);
    expect(() => manager.raiseExpireEvent(50)).toThrow("broken");
    manager.raiseExpireEvent(50);
    expect(take()).toEqual(["broken", "sound"]);
  });
});

describe("events", () => {
  it("reach listeners for the same type and keys, with data written after the event was raised", () => {
    const { manager, listen, log, take } = setUp();
    const read: unknown[] = [];
    createEventHandler(manager, new GameEvent(EEventType_UnitDead, 7), read, (owner, { _event }) => {
      owner.push(_event._context?.getInt32(0), _event._context?.getFloat64(4));
    });
    listen("other unit", new GameEvent(EEventType_UnitDead, 8));
    listen("other key", new GameEvent(EEventType_UnitDead, 7, 1));

    const event = new GameEvent(EEventType_UnitDead, 7);
    const numbers = manager.raiseEvent(event);
    event._event_key0 = 8; // the original event can be reused
    numbers?.setInt32(0, 12);
    numbers?.setFloat64(4, 0.5);
    expect(read).toEqual([]);
    expect(log).toEqual([]);
    manager.handleEvents();
    manager.handleEvents();
    expect(read).toEqual([12, 0.5]);
    expect(take()).toEqual([]);
  });

  it("are lost if nobody listens", () => {
    const { manager, listen, take } = setUp();
    const event = new GameEvent(EEventType_FieldDead);
    expect(manager.isListenEvent(event)).toBe(false);
    expect(manager.raiseEvent(event)).toBe(null);
    const handler = listen("late", event);
    manager.handleEvents();
    expect(take()).toEqual([]);
    expect(manager.isListenEvent(event)).toBe(true);
    handler?.close();
    expect(manager.isListenEvent(event)).toBe(false);
    expect(manager._event_handlers.size).toBe(0);
  });

  it("raised during delivery are delivered too, while listeners are added and closed", () => {
    const { manager, listen, take } = setUp();
    const fieldEvent = new GameEvent(EEventType_FieldDead);
    const unitEvent = new GameEvent(EEventType_UnitDead, 3);
    listen("first", fieldEvent, () => {
      manager.raiseEvent(unitEvent);
      second?.close();
      listen("too late", fieldEvent);
    });
    const second = listen("closed", fieldEvent);
    listen("answer", unitEvent);
    manager.raiseEvent(fieldEvent);
    manager.handleEvents();
    expect(take()).toEqual(["first", "answer"]);
  });

  it("that raise each other endlessly don't stop the clock", () => {
    const { manager, listen } = setUp();
    const event = new GameEvent(EEventType_FieldDead);
    let count = 0;
    listen("echo", event, () => {
      count++;
      manager.raiseEvent(event);
    });
    manager.raiseEvent(event);
    manager.handleEvents();
    const once = count;
    manager.handleEvents();
    expect(count).toBe(2 * once);
  });
});

it("notifies its owner of new and closed event handlers, and drops those that the owner refuses", () => {
  const { manager, listen, addTimer } = setUp();
  const notifications: string[] = [];
  manager.initGameEventManager(
    "field",
    ({ _event }) => notifications.push(`+${_event._event_type}`) < 3,
    ({ _event }) => notifications.push(`-${_event._event_type}`) > 0,
  );
  addTimer("timer", 1);
  const event = new GameEvent(EEventType_EnterFight, 1);
  listen("taken", event)?.close();
  expect(listen("refused", event)).toBeNull();
  expect(notifications).toEqual(["+40", "-40", "+40"]);
  expect(manager.isListenEvent(event)).toBe(false);
});

it("knows the fifteen events of a hit, to which skills react immediately", () => {
  const marked = GameEventManager._event_type.flatMap((mark, type) => (mark === 1 ? [EEventType[type]] : []));
  expect(marked.length).toBe(15);
  expect(marked[0]).toBe("EEventType_Attack");
  expect(marked.at(-1)).toBe("EEventType_UnCrited");
});
