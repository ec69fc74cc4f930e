import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { Component, type ComponentName, component, countUpdatedComponents } from "#engine/component";
import { game } from "#engine/game";
import { changedNodes, Dirty, Node, NodeEvent } from "#engine/node";
import { copyNode, instantiate, type NodeData, ref } from "#engine/prefab";
import { Scheduler, scheduler, setErrorHandler } from "#engine/scheduler";
import { getCaptureEvent, type TouchEvent, touches } from "#engine/touch";
import { tween, tweens } from "#engine/tween";

let log: string[] = [];
let errors: unknown[] = [];
let errorHandler: (error: unknown) => void;

@component("Diary")
class Diary extends Component {
  static override readonly values = ["friend", "handlers", "style"];
  friend: Node | undefined = undefined;
  handlers: { target: Node; data?: unknown }[] = [];
  style: object | undefined = undefined;
  onHook: (hook: string) => void = () => {};

  private write(hook: string) {
    log.push(`${this.node.name}.${hook}`);
    this.onHook(hook);
  }

  override onLoad() {
    this.write("load");
  }
  override onEnable() {
    this.write("enable");
  }
  override start() {
    this.write("start");
  }
  override update() {
    this.write("update");
  }
  override lateUpdate() {
    this.write("late");
  }
  override onDisable() {
    this.write("disable");
  }
  override onDestroy() {
    this.write("destroy");
  }
}

function createNode(name: string, parent?: Node, width = 100, height = 100) {
  const made = new Node(name);
  made.setSize(width, height);
  parent?.addChild(made);
  return made;
}

function takeEvents() {
  return log.splice(0).join(" ");
}

beforeEach(() => {
  game.runScene(new Node("scene"));
  log = [];
  errors = [];
  errorHandler = setErrorHandler((error) => errors.push(error));
});

afterEach(() => {
  setErrorHandler(errorHandler);
  vi.restoreAllMocks();
  expect(errors).toEqual([]);
});

describe("the tree", () => {
  it("keeps children in order while they are inserted, moved and removed", () => {
    const getNames = () => game.scene.children.map((child) => child.name).join("");
    const [a, b, c] = ["a", "b", "c"].map((name) => createNode(name, game.scene));
    game.scene.addChild(createNode("d"), 1);
    expect(getNames()).toBe("adbc");
    a.siblingIndex = 99;
    c.siblingIndex = -4;
    expect(getNames()).toBe("cdba");
    b.removeFromParent();
    expect(getNames()).toBe("cda");
    expect(b.parent).toBeUndefined();
    expect(b.isValid).toBe(true);
  });

  it("finds nodes by path, whatever characters their names contain", () => {
    const label = createNode("title:lab", createNode("win-[1]", game.scene));
    expect(game.scene.find("win-[1].title:lab")).toBe(label);
    expect(game.scene.find("win.title:lab")).toBeUndefined();
    expect(label.path).toBe("scene.win-[1].title:lab");
  });

  it("refuses a node that would contain itself, or that was destroyed", () => {
    const outer = createNode("outer", game.scene);
    const inner = createNode("inner", outer);
    expect(() => inner.addChild(outer)).toThrow("contain itself");
    inner.destroy();
    expect(() => outer.addChild(inner)).toThrow("destroyed");
  });

  it("converts scene positions into local ones and back", () => {
    const outer = createNode("outer", game.scene);
    outer.setPosition(100, 50);
    outer.angle = 90;
    outer.setScale(-2, 2);
    const inner = createNode("inner", outer, 10, 20);
    inner.setPosition(5, 0);
    expect(inner.worldPosition.x).toBeCloseTo(100);
    expect(inner.worldPosition.y).toBeCloseTo(40);
    const back = inner.toLocal(inner.toWorld(3, 4).x, inner.toWorld(3, 4).y);
    expect(back.x).toEqual(expect.closeTo(3));
    expect(back.y).toEqual(expect.closeTo(4));
    const { x, y, width, height } = inner.worldBox;
    expect([x, y, width, height].map(Math.round)).toEqual([80, 30, 40, 20]);
  });

  it.each([
    ["rotated and enlarged", { angle: 30, scaleX: 2, scaleY: 2 }],
    ["mirrored", { scaleX: -1 }],
    ["upside down and rotated", { scaleY: -1.5, scaleX: 1.5, angle: 70 }],
  ])("keeps the visible position of a node that moves out of a parent that is %s", (_, look) => {
    const from = Object.assign(createNode("from", game.scene), { x: 40, ...look });
    const to = Object.assign(createNode("to", game.scene), { y: -70, scale: 0.5, angle: 45 });
    const child = Object.assign(createNode("child", from), { x: 12, y: 5, angle: 20 });
    const corner = child.toWorld(30, 10);
    child.moveToParent(to);
    expect(child.toWorld(30, 10)).toEqual({ x: expect.closeTo(corner.x), y: expect.closeTo(corner.y) });
  });

  it("keeps a valid position for a node that moves into a parent with a scale of 0", () => {
    const hidden = Object.assign(createNode("hidden", game.scene), { scale: 0 });
    const child = Object.assign(createNode("child", game.scene), { x: 7 });
    child.moveToParent(hidden);
    expect(child.parent).toEqual(hidden);
    expect(child.x).toBe(7);
  });

  it("reports changes of position, scale and size separately", () => {
    const target = createNode("target", game.scene);
    for (const event of [NodeEvent.position, NodeEvent.scale, NodeEvent.size])
      target.on(event, () => log.push(event));
    target.setPosition(1, 2);
    target.setPosition(1, 2);
    target.scaleX = 2;
    target.width = 5;
    expect(takeEvents()).toBe("position-changed scale-changed size-changed");
  });

  it("redraws nodes that become active again, because their components may have changed in the meantime", () => {
    const scene = new Node("scene");
    const page = createNode("page", scene);
    const seen = createNode("seen", page);
    game.runScene(scene);
    seen._view = {};
    page.active = false;
    for (const changed of changedNodes.splice(0)) changed._dirty = 0;
    page.active = true;
    expect(seen._dirty & Dirty.visual).toBeTruthy();
  });

  it("destroys all nodes of the old scene, except kept ones", () => {
    const stays = createNode("stays", game.scene);
    const goes = createNode("goes", game.scene);
    stays.addComponent(Diary);
    goes.addComponent(Diary);
    game.addPersistentNode(stays);
    takeEvents();
    game.runScene(new Node("next"));
    expect(takeEvents()).toBe("goes.disable goes.destroy");
    expect(stays.isValid).toBe(true);
    expect(stays.activeInHierarchy).toBe(true);
    expect(goes.isValid).toBe(false);
    game.removePersistentNode(stays);
  });
});

describe("a component", () => {
  it("calls its hooks in order", () => {
    const root = createNode("a");
    root.addComponent(Diary);
    expect(takeEvents()).toBe("");
    game.scene.addChild(root);
    expect(takeEvents()).toBe("a.load a.enable");
    game.step(0.1);
    game.step(0.1);
    expect(takeEvents()).toBe("a.start a.update a.late a.update a.late");
    root.active = false;
    game.step(0.1);
    root.active = true;
    game.step(0.1);
    expect(takeEvents()).toBe("a.disable a.enable a.update a.late");
    root.destroy();
    game.step(0.1);
    expect(takeEvents()).toBe("a.disable a.destroy");
    expect(countUpdatedComponents()).toBe(0);
  });

  it("stays enabled while its node moves between two active parents", () => {
    const removedNode = createNode("left", game.scene);
    const right = createNode("right", game.scene);
    const child = createNode("child", removedNode);
    child.addComponent(Diary);
    takeEvents();
    right.addChild(child);
    expect(takeEvents()).toBe("");
    right.active = false;
    removedNode.addChild(child);
    expect(takeEvents()).toBe("child.disable child.enable");
  });

  it("may hide or destroy its own node in any hook", () => {
    const shy = createNode("shy");
    shy.addComponent(Diary).onHook = (hook) => {
      if (hook === "load") shy.active = false;
    };
    game.scene.addChild(shy);
    expect(takeEvents()).toBe("shy.load");

    const brief = createNode("brief");
    brief.addComponent(Diary).onHook = () => brief.destroy();
    game.scene.addChild(brief);
    expect(takeEvents()).toBe("brief.load brief.destroy");
    expect(brief.isValid).toBe(false);
    expect(brief.parent).toBeUndefined();
  });

  it("also destroys nodes that are added during its destruction", () => {
    const parent = createNode("parent", game.scene);
    const late = [parent, createNode("child", parent)].map((owner) => {
      const added = createNode("late");
      owner.addComponent(Diary).onHook = (hook) => hook === "destroy" && parent.addChild(added);
      return added;
    });
    parent.destroy();
    expect(late.map(({ isValid }) => isValid)).toEqual([false, false]);
  });

  it("that fails is reported, and doesn't stop the others", () => {
    const brokenNode = createNode("broken");
    brokenNode.addComponent(Diary).onHook = (hook) => {
      throw hook;
    };
    brokenNode.addComponent(Diary);
    game.scene.addChild(brokenNode);
    game.step(0.1);
    expect(errors.splice(0)).toEqual(["load", "enable", "start", "update", "late"]);
    expect(takeEvents().match(/late/g)).toHaveLength(2);
    brokenNode.destroy();
    errors.length = 0;
  });

  it("ends its timers, tweens and event handlers when it is destroyed", () => {
    const host = createNode("host", game.scene);
    const part = host.addComponent(Diary);
    const tick = vi.fn();
    part.schedule(tick);
    host.on("ring", tick, part);
    tween(part as { style?: object })
      .call(tick)
      .start();
    scheduler.schedule(host, tick);
    part.destroy();
    part.scheduleOnce(tick);
    host.emit("ring");
    game.step(0.1);
    expect(tick).toHaveBeenCalledTimes(1);
    host.destroy();
    game.step(0.1);
    expect(tick).toHaveBeenCalledTimes(1);
    expect(tweens.size).toBe(0);
    expect(scheduler.size).toBe(0);
  });
});

describe("the scheduler", () => {
  const owner = {};

  it.each([
    ["every frame", {}, 3, [0.1, 0.2, 0.3]],
    ["at an interval", { interval: 0.2 }, 7, [0.2, 0.4, 0.6]],
    ["a number of times after a delay", { interval: 0.1, repeat: 2, delay: 0.3 }, 9, [0.3, 0.4]],
    ["every frame after a delay", { delay: 0.3, repeat: 2 }, 9, [0.3, 0.4]],
  ])("calls %s", (_, options, steps, expected) => {
    const timers = new Scheduler();
    const calls: number[] = [];
    let now = 0;
    timers.schedule(owner, () => calls.push(now), options);
    for (let i = 1; i <= steps; i++) {
      now = i / 10;
      timers.step(0.1);
    }
    expect(calls).toEqual(expected);
  });

  it("catches up after a long frame, but leaves timers created by a handler for the next step", () => {
    const timers = new Scheduler();
    const calls: string[] = [];
    timers.schedule(owner, () => calls.push("tick"), { interval: 0.1 });
    timers.once(owner, () => {
      timers.once(owner, () => calls.push("next"));
      calls.push("now");
    });
    timers.step(0.3);
    expect(calls).toEqual(["tick", "tick", "tick", "now"]);
    timers.step(0);
    expect(calls.at(-1)).toBe("next");
  });

  it("has one timer per owner and callback, can pause, and cancels one or all", () => {
    const timers = new Scheduler();
    const a = vi.fn();
    const b = vi.fn();
    timers.schedule(owner, a);
    timers.schedule(owner, a);
    timers.schedule(owner, b);
    timers.paused = true;
    timers.step(1);
    timers.paused = false;
    timers.step(1);
    timers.unschedule(owner, a);
    timers.step(1);
    timers.unscheduleAll(owner);
    timers.step(1);
    expect(a).toHaveBeenCalledTimes(1);
    expect(b).toHaveBeenCalledTimes(2);
    expect(timers.size).toBe(0);
  });
});

describe("a tween", () => {
  const run = (steps: number) => {
    for (let i = 0; i < steps; i++) tweens.step(0.1);
  };

  it("plays its steps in order, and passes the remaining time on to the next one", () => {
    const box = { x: 0, y: 0, place: { x: 0, y: 0 } };
    tween(box)
      .to(0.2, { x: 10 })
      .by(0.2, { x: 10, place: { x: 4, y: 8 } })
      .call(() => log.push(`done at ${box.x}`))
      .to(0.1, { y: (progress, from) => from + progress ** 2 })
      .start();
    tweens.step(0.3);
    expect(box.x).toEqual(expect.closeTo(15));
    expect(box.place).toEqual({ x: expect.closeTo(2), y: expect.closeTo(4) });
    run(2);
    expect(takeEvents()).toBe("done at 20");
    expect(box.y).toBe(1);
    expect(tweens.size).toBe(0);
  });

  it("ends exactly at its target, or at its start if its curve returns there", () => {
    const box = { x: 0.1, y: 3 };
    tween(box).to(0.3, { x: 0.7 }, { easing: "backOut" }).start();
    tween(box)
      .to(0.3, { y: 9 }, { easing: (t) => Math.sin(t * Math.PI) })
      .start();
    run(3);
    expect(box.x).toBe(0.7);
    expect(box.y).toEqual(expect.closeTo(3));
  });

  it("plays parts in parallel, in sequence and repeatedly", () => {
    const a = { x: 0 };
    const b = { x: 0 };
    const createHop = () => tween(a).by(0.1, { x: 1 });
    tween({})
      .parallel(tween(b).to(0.3, { x: 3 }), tween(a).sequence(createHop(), createHop()))
      .call(() => log.push(`${a.x} ${b.x}`))
      .repeat(3, createHop())
      .call(() => log.push(`${a.x}`))
      .start();
    run(6);
    expect(takeEvents()).toBe("2 3 5");
    const spin = tween(a).forever(createHop()).start();
    run(50);
    expect(a.x).toBe(55);
    spin.stop();
    run(1);
    expect(a.x).toBe(55);
    expect(tweens.size).toBe(0);
  });

  it("can be stopped by target or tag, even from inside", () => {
    const box = { x: 0 };
    const inner = tween(box)
      .call(() => tweens.stopTarget(root.target))
      .call(() => log.push("after the stop"));
    const root = tween({}).sequence(inner).start();
    tween(box).withTag("tagged").to(1, { x: 10 }).start();
    tween(box)
      .to(1, { x: 10 }, { onUpdate: () => log.push("other") })
      .start();
    tweens.stopTag("tagged", box);
    run(1);
    expect(takeEvents()).toBe("other");
    expect(tweens.size).toBe(1);
    tweens.stopTarget(box);
    expect(tweens.size).toBe(0);
  });

  it("can restart itself", () => {
    const round = tween({ x: 0 })
      .to(0.1, { x: 1 })
      .call(() => {
        log.push("round");
        round.start();
      });
    round.start();
    run(4);
    round.stop();
    expect(takeEvents()).toBe("round round round round");
  });

  it("ends with its target, even in the middle of a frame", () => {
    const target = createNode("target", game.scene);
    tween(target)
      .call(() => target.destroy())
      .call(() => log.push("too late"))
      .start();
    run(2);
    expect(takeEvents()).toBe("");
    expect(tweens.size).toBe(0);
  });
});

describe("a prefab", () => {
  const style = { size: 30 };
  const data: NodeData = {
    name: "window",
    x: 5,
    children: [{ name: "close", opacity: 0, active: false }],
    components: [
      {
        type: "Diary",
        values: {
          style,
          friend: ref("close"),
          handlers: [{ target: ref("^close"), data: 1 }],
        },
      },
    ],
  };

  it("becomes nodes that reference each other, with lists of their own and shared styles", () => {
    const firstRoot = instantiate(data);
    const secondRoot = instantiate(data);
    const [first, second] = [firstRoot, secondRoot].map((root) => root.getComponent(Diary) as Diary);
    expect(firstRoot.x).toBe(5);
    expect(firstRoot.children[0].active).toBe(false);
    expect(firstRoot.children[0].opacity).toBe(0);
    expect(first.friend).toBe(firstRoot.children[0]);
    expect(first.handlers).toEqual([{ target: firstRoot.children[0], data: 1 }]);
    first.handlers.push({ target: firstRoot });
    expect(second.handlers).toHaveLength(1);
    expect(first.style).toBe(style);
  });

  it("loads when it is added to an active parent, and starts in the next frame", () => {
    const root = instantiate(data);
    game.scene.addChild(root);
    expect(takeEvents()).toBe("window.load window.enable");
    game.step(0.1);
    expect(takeEvents()).toBe("window.start window.update window.late");
  });

  it("is copied with its current values, and inner references point into the copy", () => {
    const outside = createNode("outside");
    const root = instantiate(data);
    root.getComponent(Diary)?.handlers.push({ target: outside, data: 2 });
    root.addComponent(Diary, { extra: root.children[0] });
    root.children[0].scaleX = -1;
    const copy = copyNode(root);
    const [diary, added] = copy.getComponents(Diary);
    expect(diary.friend).toBe(copy.children[0]);
    expect(diary.handlers.map((entry) => entry.target)).toEqual([copy.children[0], outside]);
    expect(diary.style).toBe(style);
    expect((added as unknown as { extra: Node }).extra).toBe(copy.children[0]);
    expect(copy.children[0].scaleX).toBe(-1);
    expect(copy.children[0].active).toBe(false);
  });

  it("reports each unknown name in one line, and opens anyway", () => {
    const error = vi.spyOn(console, "error").mockReturnValue();
    const unheard = "Unheard" as ComponentName;
    const root = instantiate({
      name: "odd",
      components: [
        { type: unheard },
        { type: "Diary", values: { friend: ref("nowhere"), style: ref("", unheard) } },
      ],
    });
    expect(root.components).toHaveLength(1);
    expect(error.mock.calls.map(([line]) => line)).toEqual([
      expect.stringContaining("Unheard"),
      expect.stringContaining("nowhere"),
      expect.stringContaining("Unheard"),
    ]);
  });
});

describe("a touch", () => {
  const listen = (target: Node, ...more: string[]) => {
    for (const event of [
      NodeEvent.touchStart,
      NodeEvent.touchMove,
      NodeEvent.touchEnd,
      NodeEvent.touchCancel,
      ...more,
    ])
      target.on(event, () => log.push(`${target.name}:${event.slice(6)}`));
    return target;
  };

  it("goes to the topmost node at its position and its parents, but not to nodes behind", () => {
    const window = listen(createNode("window", game.scene, 300, 300));
    listen(createNode("back", window));
    listen(createNode("front", window));
    touches.tap(window);
    expect(takeEvents()).toBe("front:start window:start front:end window:end");
    window.find("front")?.setPosition(200, 0);
    touches.tap(window);
    expect(takeEvents()).toBe("back:start window:start back:end window:end");
  });

  it("that ends outside a node is canceled for this node", () => {
    const window = listen(createNode("window", game.scene, 300, 300));
    listen(createNode("key", window));
    touches.start(1, 0, 0);
    touches.move(1, 100, 0);
    touches.end(1, 100, 0);
    expect(takeEvents()).toBe("key:start window:start key:move window:move key:cancel window:end");
    expect(touches.count).toBe(0);
  });

  it("can be captured by a parent before its children are notified", () => {
    const window = listen(createNode("window", game.scene, 300, 300), getCaptureEvent(NodeEvent.touchEnd));
    listen(createNode("key", window));
    window.on(getCaptureEvent(NodeEvent.touchStart), (event: TouchEvent) => event.stop());
    touches.tap(window);
    expect(takeEvents()).toBe("window:end:capture key:end window:end");
  });

  it("that is passed on reaches the nodes behind, and each node once", () => {
    const window = listen(createNode("window", game.scene, 300, 300));
    listen(createNode("back", window));
    listen(createNode("glass", window)).on(NodeEvent.touchStart, (event: TouchEvent) => event.pass());
    touches.tap(window);
    expect(takeEvents()).toBe("glass:start window:start back:start glass:end window:end back:end");
  });

  it("can be claimed from lower nodes, which get a cancel event", () => {
    const window = listen(createNode("window", game.scene, 300, 300));
    listen(createNode("back", window));
    listen(createNode("glass", window)).on(NodeEvent.touchStart, (event: TouchEvent) => event.pass());
    window.on(NodeEvent.touchMove, (event: TouchEvent) => event.touch.claim(window));
    touches.start(1, 0, 0);
    takeEvents();
    touches.move(1, 10, 0);
    touches.move(1, 20, 0);
    touches.end(1, 20, 0);
    expect(takeEvents()).toBe("glass:move window:move glass:cancel back:cancel window:move window:end");
  });

  it("ends with the next touch if multi-touch is off", () => {
    listen(createNode("key", game.scene)).setPosition(-100, 0);
    listen(createNode("other", game.scene)).setPosition(100, 0);
    const press = () => {
      touches.start(1, -100, 0);
      touches.start(2, 100, 0);
      touches.end(1, -100, 0);
      touches.end(2, 100, 0);
      return takeEvents();
    };
    expect(press()).toBe("key:start other:start key:end other:end");
    touches.multiTouch = false;
    expect(press()).toBe("key:start key:end other:start other:end");
    touches.multiTouch = true;
  });

  it("misses nodes that are hidden, clipped, scaled to 0 or outside their own shape", () => {
    const back = listen(createNode("back", game.scene, 300, 300));
    const frame = createNode("frame", game.scene);
    const key = listen(createNode("key", frame));
    const isHit = () => {
      touches.tap(back);
      return takeEvents().startsWith("key");
    };
    expect(isHit()).toBe(true);
    frame.clip = (x) => x > 10;
    expect(isHit()).toBe(false);
    frame.clip = undefined;
    key.touchShape = (x, y) => Math.hypot(x - 40, y) < 10;
    expect(isHit()).toBe(false);
    key.touchShape = undefined;
    frame.scale = 0;
    expect(isHit()).toBe(false);
    frame.scale = -1;
    expect(isHit()).toBe(true);
    frame.active = false;
    expect(isHit()).toBe(false);
  });

  it("skips a paused node, but not its children", () => {
    const window = listen(createNode("window", game.scene, 300, 300));
    listen(createNode("key", window));
    window.isTouchPaused = true;
    touches.tap(window);
    expect(takeEvents()).toBe("key:start key:end");
  });

  it("that never ended is canceled when the same pointer is pressed again", () => {
    const key = listen(createNode("key", game.scene));
    touches.start(1, 0, 0);
    touches.start(1, 5, 5);
    touches.cancelAll();
    expect(takeEvents()).toBe("key:start key:cancel key:start key:cancel");
    key.destroy();
  });

  it("of the wheel goes to the node at the pointer, or to its nearest parent that listens to it", () => {
    const list = listen(createNode("list", game.scene, 300, 300));
    list.on(NodeEvent.wheel, (event) => log.push(`wheel ${event.deltaY}`));
    listen(createNode("key", list));
    touches.wheel(0, 0, 0, -30);
    listen(createNode("cover", game.scene, 50, 50));
    touches.wheel(0, 0, 0, -30);
    expect(takeEvents()).toBe("wheel -30");
  });
});

it("cancels a callback for the end of a frame only once, even if requested twice", () => {
  const done: string[] = [];
  const [stopFirst, stopSecond] = ["first", "second"].map((name) => game.onFrameEnd(() => done.push(name)));
  stopFirst();
  stopFirst();
  game.step(0.1);
  stopSecond();
  expect(done).toEqual(["second"]);
});
