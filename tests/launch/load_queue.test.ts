import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { type AnyEvent, FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { LoadtaskBase, type LoadtaskOptions } from "#scripts/launch/loadtask_base";
import { LoadtaskManager } from "#scripts/launch/loadtask_manager";
import { pass } from "./game_server";

/** What the tasks and their queue have done, in order. */
let events: string[];
let tasks: Record<string, TestTask>;
const owner = {};

class TestTask extends LoadtaskBase {
  constructor(
    readonly name: string,
    options?: LoadtaskOptions,
  ) {
    super(options);
    events.push(`make ${name}`);
    tasks[name] = this;
  }
  override onStart() {
    super.onStart();
    events.push(`start ${this.name}`);
  }
  override onTimeout() {
    super.onTimeout();
    events.push(`time-out ${this.name}`);
  }
}

const createQueue = (...names: string[]) =>
  new LoadtaskManager(
    names.map((name) => () => new TestTask(name, { progressTime: 1, progressRate: 9 })),
    () => events.push("complete"),
  );

beforeEach(() => {
  events = [];
  tasks = {};
  vi.spyOn(Log, "e").mockReturnValue();
  const recordEvent = (event: AnyEvent, text: string) =>
    Notifier.listen(
      event,
      (progress) => events.push(`${text} ${progress?.progressRate ?? ""}`.trim()),
      owner,
    );
  recordEvent(FrameEvent.ON_LOADTASK_PROGRESS, "progress");
  recordEvent(FrameEvent.ON_LOADTASK_RESET, "reset");
});

afterEach(() => {
  Notifier.ignoreScope(owner);
  vi.restoreAllMocks();
});

const takeEvents = () => events.splice(0);

it("runs the tasks one by one, and creates each one only when its turn comes", () => {
  createQueue("a", "b").start();
  expect(takeEvents()).toEqual(["reset", "make a", "progress 9", "start a"]);
  tasks.a.onFailed("no luck");
  tasks.a.onStart();
  expect(takeEvents()).toEqual(["start a"]);
  tasks.a.onSuccess();
  expect(takeEvents()).toEqual(["make b", "progress 9", "start b"]);
  // The first call is too late, and the last one is a duplicate.
  tasks.a.onSuccess();
  tasks.b.onSuccess();
  tasks.b.onSuccess();
  expect(takeEvents()).toEqual(["complete"]);
});

it("returns to the previous task, and continues from there", () => {
  const queue = createQueue("a", "b", "c");
  queue.start();
  tasks.a.onSuccess();
  takeEvents();
  queue.pre();
  expect(takeEvents()).toEqual(["reset", "progress 9", "start a"]);
  tasks.a.onSuccess();
  tasks.b.onSuccess();
  expect(takeEvents()).toEqual(["progress 9", "start b", "make c", "progress 9", "start c"]);
});

it("pauses after the current task until it is resumed", () => {
  const queue = createQueue("a", "b");
  queue.start();
  queue.pause();
  takeEvents();
  tasks.a.onSuccess();
  expect(takeEvents()).toEqual([]);
  queue.resume();
  expect(takeEvents()).toEqual(["make b", "progress 9", "start b"]);
  queue.resume();
  expect(takeEvents()).toEqual([]);
});

it("does nothing more after it was dropped", () => {
  const queue = createQueue("a", "b");
  queue.start();
  tasks.a.timeout = 5;
  tasks.a.onStart();
  Notifier.listen(FrameEvent.ON_GAME_LOGINED, tasks.a.onSuccess, tasks.a);
  takeEvents();
  queue.drop();
  Notifier.trigger(FrameEvent.ON_GAME_LOGINED);
  tasks.a.onSuccess();
  pass(6);
  expect(takeEvents()).toEqual([]);
});

it("doesn't extend a task's timeout if the task restarts", () => {
  const task = new TestTask("a");
  task.timeout = 5;
  task.onStart();
  pass(3);
  task.onStart();
  takeEvents();
  pass(2.1);
  expect(takeEvents()).toEqual(["time-out a"]);
  task.onStart();
  pass(4);
  task.clearTimeout();
  task.onStart();
  takeEvents();
  pass(4);
  expect(takeEvents()).toEqual([]);
  task.onSuccess();
  pass(9);
  expect(takeEvents()).toEqual([]);
});

it("treats a task that throws as failed", () => {
  const queue = createQueue("a");
  const failed = vi.spyOn(LoadtaskBase.prototype, "onFailed");
  vi.spyOn(TestTask.prototype, "onStart").mockImplementation(() => {
    throw new Error("broken");
  });
  queue.start();
  expect(failed).toHaveBeenCalledExactlyOnceWith(new Error("broken"));
});
