/*
 * Drives timers and task queues by stepping the shared scheduler by hand, so no test waits for
 * real time. The timer tests count how often an owner's handler ran after a number of 0.1 second
 * frames. The queue tests run frames of 0.016 seconds one by one and compare which tasks were done
 * in each. Scheduler, settings and modules are shared by the tests, so whatever a test changes or
 * leaves running there can alter the counts of a later one.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { Component } from "#engine/component";
import { Node } from "#engine/node";
import { scheduler } from "#engine/scheduler";
import { core } from "#scripts/client_core/modules/core_module";
import { Relax } from "#scripts/client_core/modules/relax";
import { SystemInfo } from "#scripts/client_core/settings/system_info";
import { type Duration, Timer } from "#scripts/client_core/time/timer";

/**
 * An owner with its handler, once as an instance and once as the class itself. The instance
 * handler uses `this`, so it only works if the timer calls it with its owner.
 */
class Screen {
  calls: number[] = [];
  tick(seconds: number) {
    this.calls.push(seconds);
  }
  static calls = 0;
  static tick() {
    Screen.calls++;
  }
}

const advanceTime = (seconds: number) => {
  // Ten frames make a second: 5 seconds are 50 steps, which is why an interval of 0 is expected to
  // give 50 calls.
  for (let frame = 0; frame < seconds * 10; frame++) scheduler.step(0.1);
};

describe("a timer", () => {
  // The settings are interval, count and delay. A count of 0 means a single call, while null, none
  // or infinity means no end. A delay sets the time of the first call: with an interval of 1 and a
  // delay of 0.5, the calls come at 0.5, 1.5, 2.5, 3.5 and 4.5 seconds, so 5 in all.
  it.each<[string, [Duration, (number | null)?, Duration?], calls: number]>([
    ["an interval, forever", [1], 5],
    ["an interval, no count, a delay", [1, null, 0.5], 5],
    ["an interval, the endless count", [0.5, Number.POSITIVE_INFINITY, 0], 10],
    ["every frame", [0], 50],
    ["one call after the interval", [0.5, 0], 1],
    ["one call after a delay", [0, 0, 3], 1],
    ["one call, too late for this test", [0, 0, 6], 0],
    ["a duration of the time types", [{ sec: 2 }, null, { sec: 2 }], 2],
  ])("calls as often as its settings demand: %s", (_, settings, calls) => {
    const screen = new Screen();
    Timer.setTimer(screen, screen.tick, ...settings);
    advanceTime(5);
    expect(screen.calls).toHaveLength(calls);
    // A single call removes its timer once it is made, so a count of 0 is only still scheduled if
    // the call is yet to come, as with the delay of 6 seconds.
    expect(Timer.isScheduledTimer(screen, screen.tick)).toBe(settings[1] !== 0 || calls === 0);
    Timer.cancelTimer(screen, screen.tick);
    expect(Timer.isScheduledTimer(screen, screen.tick)).toBe(false);
  });

  it("exists once for each owner and handler, and continues if it is set again", () => {
    const screen = new Screen();
    const other = new Screen();
    Timer.setTimer(other, other.tick, 1);
    // Ten rounds of 0.3 seconds make 3 seconds. If setting a timer again restarted its interval of
    // 1 second, it would never be called here; `other`, set just once, shows the normal count.
    for (let refresh = 0; refresh < 10; refresh++) {
      Timer.setTimer(screen, screen.tick, 1);
      Timer.setTimer(Screen, Screen.tick, 1);
      advanceTime(0.3);
    }
    expect(screen.calls.length).toBe(3);
    expect(other.calls.length).toBe(3);
    expect(Screen.calls).toBe(3);
    // The new interval replaces the old one: 3 calls so far and 2 more in the next second.
    Timer.setTimer(screen, screen.tick, 0.5);
    advanceTime(1);
    expect(screen.calls).toHaveLength(5);
    Timer.cancelTimer(screen, screen.tick);
    Timer.cancelTimer(other, other.tick);
    Timer.cancelTimer(Screen, Screen.tick);
  });

  it("starts from the beginning if a single call is set again", () => {
    const screen = new Screen();
    Timer.setTimer(screen, screen.tick, 0, 0, 1);
    advanceTime(0.8);
    // By now 0.8 seconds have passed. The restart moves the call to 1 second from here, so it is
    // still missing after 1.6 seconds in total and made by 2.0.
    Timer.setTimer(screen, screen.tick, 0, 0, 1);
    advanceTime(0.8);
    expect(screen.calls).toHaveLength(0);
    advanceTime(0.4);
    expect(screen.calls).toHaveLength(1);
  });

  it("ends with its component, which can't get new ones either", () => {
    const calls = vi.fn();
    const component = new Node("screen").addComponent(class extends Component {});
    Timer.setTimer(component, calls, 1);
    component.destroy();
    Timer.setTimer(component, calls, 1);
    advanceTime(3);
    expect(calls).not.toHaveBeenCalled();
  });
});

describe("a task queue", () => {
  const budgets = SystemInfo.Relaxs;
  let done: unknown[] = [];

  afterEach(() => {
    // The test replaces the whole settings object instead of editing it, so putting the old
    // reference back is enough.
    SystemInfo.Relaxs = budgets;
    core.subModules.delete("Device");
    done = [];
  });

  const runFrame = () => {
    // `done` grows during the whole test, so only the part added by this step is returned.
    const before = done.length;
    scheduler.step(0.016);
    return done.slice(before);
  };

  it("runs as many tasks per frame as its budget allows, oldest first, and then stops", () => {
    const timers = scheduler.size;
    const queue = Relax.getRelax("cells", (task) => done.push(task), 2);
    for (const task of [1, 2, 3, 4, 5]) queue.addTask(task);
    expect(runFrame()).toEqual([1, 2]);
    expect(runFrame()).toEqual([3, 4]);
    expect(runFrame()).toEqual([5]);
    // An empty queue gives up its place in the scheduler, and a new task makes it run again.
    expect(scheduler.size).toBe(timers);
    queue.addTask(6);
    queue.clearTaskList();
    queue.addTask(7);
    expect(runFrame()).toEqual([7]);
    queue.destroy();
  });

  it("takes its budget from the settings for the device's level, or the general ones, or its creator", () => {
    SystemInfo.Relaxs = { relaxs: { cells: 1, tiles: 2 }, relaxsHigh: { cells: 3 } };
    const countTasksPerFrame = (name: string, count?: number) => {
      const queue = Relax.create(name, (task) => done.push(task));
      const counted = count ? Relax.getRelax(name, (task) => done.push(task), count) : queue;
      // Nine tasks are more than any budget used here, so the number done in one frame is the
      // budget itself.
      for (let task = 0; task < 9; task++) counted.addTask(task);
      const tasks = runFrame().length;
      counted.destroy();
      return tasks;
    };
    expect(countTasksPerFrame("cells")).toBe(1);
    expect(countTasksPerFrame("tiles")).toBe(2);
    expect(countTasksPerFrame("none")).toBe(1);
    expect(countTasksPerFrame("none", 4)).toBe(4);
    // The creator's count is only a fallback: "none" has no setting and gets 4, but "tiles" stays
    // at its setting of 2.
    expect(countTasksPerFrame("tiles", 4)).toBe(2);
    // A high device level prefers `relaxsHigh`. "tiles" isn't listed there, so it falls back to
    // the general 2.
    core.setModule("Device", { highBenchMarkLevel: () => true } as object);
    expect(countTasksPerFrame("cells")).toBe(3);
    expect(countTasksPerFrame("tiles")).toBe(2);
  });

  it("skips tasks without work, and runs light ones in addition", () => {
    // The handler returns false for "stale", which therefore doesn't use up the budget of 1: "a"
    // still runs in the same frame, and "light" is added on top.
    const queue = Relax.getRelax<string>("cells", (task) => task !== "stale" && done.push(task), 1);
    for (const task of ["stale", "a", "light", "b"]) queue.addTask(task, task === "light");
    expect(runFrame()).toEqual(["a", "light"]);
    expect(runFrame()).toEqual(["b"]);
    queue.destroy();
  });

  it("belongs to its handler, so that callers with the same name don't affect each other", () => {
    const first = vi.fn();
    const second = vi.fn();
    const queue = Relax.getRelax("doSocialComp", first);
    expect(Relax.getRelax("doSocialComp", first)).toBe(queue);
    Relax.getRelax("doSocialComp", second).addTask("mine");
    queue.addTask("lost");
    queue.destroy();
    // Destroying a queue drops its waiting tasks, and a task added later is ignored.
    queue.addTask("too late");
    runFrame();
    expect(first).not.toHaveBeenCalled();
    expect(second.mock.calls).toEqual([["mine"]]);
  });

  it("keeps its interval between two runs, and continues after a task that fails", () => {
    vi.spyOn(console, "error").mockReturnValue();
    const queue = Relax.getRelax<() => void>("cells", (task) => task());
    queue.setInterval(0.05);
    queue.addTask(() => {
      throw new Error("broken");
    });
    queue.addTask(() => done.push("next"));
    // Two intervals take 0.1 seconds. Six frames reach only 0.096 and the seventh 0.112, so the
    // second task runs there, although the first one threw.
    for (let step = 0; step < 6; step++) expect(runFrame()).toEqual([]);
    expect(runFrame()).toEqual(["next"]);
    queue.destroy();
    vi.restoreAllMocks();
  });
});
