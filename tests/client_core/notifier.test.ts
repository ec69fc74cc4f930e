import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { scheduler } from "#engine/scheduler";
import { type EventName, FrameEvent, regEvent, UIEvents } from "#scripts/client_core/events/event";
import { Notifier, NotifierCenter } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { GameEventType } from "#scripts/global/definitions/game_event";

@regEvent("TestEvents")
class TestEvents {
  TEST_FOUND: EventName<[item: number]>;
}

@regEvent("TestEvents")
class MoreTestEvents {
  TEST_DONE: EventName;
}

declare module "#scripts/client_core/events/event" {
  interface FrameEvents extends TestEvents, MoreTestEvents {}
}

let bus: NotifierCenter;
let calls: unknown[][];
const owner = {
  hear(...args: unknown[]) {
    expect(this).toBe(owner);
    calls.push(args);
  },
};

beforeEach(() => {
  bus = new NotifierCenter("test");
  calls = [];
});

afterEach(() => {
  DEBUG_MODEL = false;
  vi.restoreAllMocks();
});

describe("event names", () => {
  it("of all groups are in one object with three names, and have different values", () => {
    expect(GameEventType).toBe(FrameEvent);
    expect(UIEvents).toBe(FrameEvent);
    expect(FrameEvent.TEST_FOUND).toBeTypeOf("string");
    const values = Object.values(FrameEvent);
    expect(new Set(values).size).toBe(values.length);
    expect(values).toContain(FrameEvent.TEST_DONE);
  });

  it("keep their value if a name is declared again", () => {
    const error = vi.spyOn(Log, "e").mockReturnValue();
    const before = FrameEvent.TEST_DONE;
    regEvent("Other")(MoreTestEvents);
    expect(FrameEvent.TEST_DONE).toBe(before);
    expect(error).toHaveBeenCalledOnce();
  });

  it("that no module has declared are refused, because they would all be the same event", () => {
    const error = vi.spyOn(Log, "e").mockReturnValue();
    const missing = (FrameEvent as unknown as Record<string, string>).TEST_TYPO;
    bus.listen(missing, owner.hear, owner);
    bus.trigger(missing);
    expect(calls).toEqual([]);
    expect(error).toHaveBeenCalledTimes(2);
  });
});

describe("listeners", () => {
  it("are called in the order of registration, on their owner", () => {
    const order: string[] = [];
    const recordCall = (word: string) => () => order.push(word);
    bus.listen("event", owner.hear, owner);
    for (const word of ["first", "second", "third"]) bus.listen("event", recordCall(word), owner);
    bus.trigger("event", 1, "two");
    expect(order).toEqual(["first", "second", "third"]);
    expect(calls).toEqual([[1, "two"]]);
  });

  it("end after one call, one by one, or with their owner", () => {
    const other = { hear: vi.fn() };
    bus.listen("once", owner.hear, owner, true);
    bus.trigger("once", 1);
    bus.trigger("once", 2);
    expect(calls).toEqual([[1]]);

    bus.listen("a", owner.hear, owner);
    bus.listen("b", owner.hear, owner);
    bus.listen("b", other.hear, other);
    bus.ignore("a", owner.hear, other);
    expect(bus.count(owner)).toBe(2);
    bus.ignore("a", owner.hear, owner);
    expect(bus.count(owner)).toBe(1);
    bus.ignoreScope(owner);
    bus.trigger("a");
    bus.trigger("b");
    expect(calls).toEqual([[1]]);
    expect(other.hear).toHaveBeenCalledOnce();
    bus.ignoreScope(other);
    expect(bus.count()).toBe(0);
  });

  it("aren't added twice if a screen registers them each time it opens", () => {
    bus.listen("event", owner.hear, owner);
    bus.listen("event", owner.hear, owner);
    bus.trigger("event");
    expect(calls).toHaveLength(1);
    bus.ignore("event", owner.hear, owner);
    expect(bus.count()).toBe(0);
  });

  it("that fail are reported, and don't stop the others", () => {
    vi.spyOn(Log, "e").mockReturnValue();
    const listenerError = new Error("broken");
    const fail = () => {
      throw listenerError;
    };
    const reporter = { hear: vi.fn(fail) };
    Notifier.listen(FrameEvent.ON_GAME_EXCEPTION, reporter.hear, reporter);
    bus.listen("event", fail, owner);
    bus.listen("event", owner.hear, owner);
    bus.trigger("event");
    Notifier.ignoreScope(reporter);
    expect(calls).toHaveLength(1);
    expect(reporter.hear.mock.calls).toEqual([[listenerError]]);
  });

  it("that are removed during a trigger aren't called, and new ones wait for the next", () => {
    const leaving = { hear: vi.fn() };
    const coming = { hear: vi.fn() };
    bus.listen(
      "event",
      () => {
        bus.ignoreScope(leaving);
        bus.listen("event", coming.hear, coming);
      },
      owner,
    );
    bus.listen("event", leaving.hear, leaving);
    bus.trigger("event");
    expect(leaving.hear).not.toHaveBeenCalled();
    expect(coming.hear).not.toHaveBeenCalled();
    bus.trigger("event");
    expect(coming.hear).toHaveBeenCalledOnce();
  });
});

describe("a throttled event", () => {
  beforeEach(() => {
    bus.setThrottles(["busy", "single"]);
    bus.setThrottlesFilter("single");
    for (const event of ["busy", "single"]) bus.listen(event, owner.hear, owner);
    bus.throttleEnable = true;
  });

  it("reaches its listeners once per frame, with the last arguments", () => {
    for (const step of [1, 2, 3]) bus.trigger("busy", step);
    expect(calls).toEqual([]);
    scheduler.step(0.016);
    scheduler.step(0.016);
    expect(calls).toEqual([[3]]);
    bus.trigger("busy", 4);
    scheduler.step(0.016);
    expect(calls).toEqual([[3], [4]]);
  });

  it("is delivered at every trigger if it is excluded or throttling is off", () => {
    bus.trigger("single", 1);
    bus.trigger("busy", 2);
    bus.throttleEnable = false;
    bus.trigger("busy", 3);
    scheduler.step(0.016);
    expect(calls).toEqual([[1], [3]]);
  });
});

it("logs triggers in debug mode, except for excluded events", () => {
  const info = vi.spyOn(Log, "i").mockReturnValue();
  bus.trigger("release");
  DEBUG_MODEL = true;
  bus.setIgnoreInfoLog(["noisy"]);
  bus.closeEventLog("closed");
  bus.nextNoInfoLog = true;
  for (const event of ["skipped", "logged", "noisy", "closed"]) bus.trigger(event, 1);
  expect(info.mock.calls).toEqual([["test", "logged", 1]]);
});
