import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { type EventName, FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { LoadtaskBase, type LoadtaskOptions } from "#scripts/launch/loadtask_base";
import { LoadtaskManager } from "#scripts/launch/loadtask_manager";
import { pass } from "./game_server";

/** What happened, in its order. */
let story: string[];
let tasks: Record<string, TestTask>;
const owner = {};

class TestTask extends LoadtaskBase {
  constructor(
    readonly name: string,
    options?: LoadtaskOptions,
  ) {
    super(options);
    story.push(`make ${name}`);
    tasks[name] = this;
  }
  override onStart() {
    super.onStart();
    story.push(`start ${this.name}`);
  }
  override onTimeout() {
    super.onTimeout();
    story.push(`time-out ${this.name}`);
  }
}

const queueOf = (...names: string[]) =>
  new LoadtaskManager(
    names.map((name) => () => new TestTask(name, { progressTime: 1, progressRate: 9 })),
    () => story.push("complete"),
  );

beforeEach(() => {
  story = [];
  tasks = {};
  vi.spyOn(Log, "e").mockReturnValue();
  const tell = (event: EventName, text: string) =>
    Notifier.listen(event, (progress) => story.push(`${text} ${progress?.progressRate ?? ""}`.trim()), owner);
  tell(FrameEvent.ON_LOADTASK_PROGRESS, "progress");
  tell(FrameEvent.ON_LOADTASK_RESET, "reset");
});

afterEach(() => {
  Notifier.ignoreScope(owner);
  vi.restoreAllMocks();
});

const next = () => story.splice(0);

it("runs one task after the other, each made when its turn comes", () => {
  queueOf("a", "b").start();
  expect(next()).toEqual(["reset", "make a", "progress 9", "start a"]);
  tasks.a.onFailed("no luck");
  tasks.a.onStart();
  expect(next()).toEqual(["start a"]);
  tasks.a.onSuccess();
  expect(next()).toEqual(["make b", "progress 9", "start b"]);
  // Too late, and once too often.
  tasks.a.onSuccess();
  tasks.b.onSuccess();
  tasks.b.onSuccess();
  expect(next()).toEqual(["complete"]);
});

it("steps back to the task before, and runs on from there", () => {
  const queue = queueOf("a", "b", "c");
  queue.start();
  tasks.a.onSuccess();
  next();
  queue.pre();
  expect(next()).toEqual(["reset", "progress 9", "start a"]);
  tasks.a.onSuccess();
  tasks.b.onSuccess();
  expect(next()).toEqual(["progress 9", "start b", "make c", "progress 9", "start c"]);
});

it("is held where it is, until it may go on", () => {
  const queue = queueOf("a", "b");
  queue.start();
  queue.hold();
  next();
  tasks.a.onSuccess();
  expect(next()).toEqual([]);
  queue.resume();
  expect(next()).toEqual(["make b", "progress 9", "start b"]);
  queue.resume();
  expect(next()).toEqual([]);
});

it("lets nothing come of a queue that was dropped", () => {
  const queue = queueOf("a", "b");
  queue.start();
  tasks.a.timeout = 5;
  tasks.a.onStart();
  Notifier.listen(FrameEvent.ON_GAME_LOGINED, tasks.a.onSuccess, tasks.a);
  next();
  queue.drop();
  Notifier.trigger(FrameEvent.ON_GAME_LOGINED);
  tasks.a.onSuccess();
  pass(6);
  expect(next()).toEqual([]);
});

it("does not put a time-out off when a task begins again", () => {
  const task = new TestTask("a");
  task.timeout = 5;
  task.onStart();
  pass(3);
  task.onStart();
  next();
  pass(2.1);
  expect(next()).toEqual(["time-out a"]);
  task.onStart();
  pass(4);
  task.clearTimeout();
  task.onStart();
  next();
  pass(4);
  expect(next()).toEqual([]);
  task.onSuccess();
  pass(9);
  expect(next()).toEqual([]);
});

it("takes a task that throws for one that failed", () => {
  const queue = queueOf("a");
  const failed = vi.spyOn(LoadtaskBase.prototype, "onFailed");
  vi.spyOn(TestTask.prototype, "onStart").mockImplementation(() => {
    throw new Error("broken");
  });
  queue.start();
  expect(failed).toHaveBeenCalledExactlyOnceWith(new Error("broken"));
});
