import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { game } from "#engine/game";
import { Node } from "#engine/node";
import { tweens } from "#engine/tween";
import { Align } from "#engine/widgets/align";
import { Animation, type Clip } from "#engine/widgets/animation";
import { DebugList } from "#scripts/client_core/debug/debug_list";
import { Log } from "#scripts/client_core/reports/log";
import { AnimLib, AnimLibClass } from "#scripts/client_core/screens/anim_utils";

let node: Node;
let error: ReturnType<typeof vi.spyOn>;

beforeEach(() => {
  game.runScene(new Node("scene"));
  node = game.scene.addChild(new Node("panel"));
  node.setPosition(0, 100);
  error = vi.spyOn(Log, "e").mockReturnValue();
});

afterEach(() => {
  vi.restoreAllMocks();
  DEBUG_MODEL = false;
});

const advanceTime = (seconds: number) => {
  for (let frame = 0; frame < Math.round(seconds * 100); frame++) game.step(0.01);
};

const readState = () => [node.x, node.y, node.scale, node.opacity];

describe("an animation by key", () => {
  it.each<[key: string, reverse: boolean, seconds: number, first: number[], last: number[]]>([
    ["fadeIn", false, 0.3, [0, 100, 1, 1], [0, 100, 1, 255]],
    ["fadeIn", true, 0.2, [0, 100, 1, 255], [0, 100, 1, 1]],
    ["screenBottomInto", false, 0.3, [0, -1180, 1, 255], [0, 100, 1, 255]],
    ["screenBottomInto", true, 0.2, [0, 100, 1, 255], [0, -1180, 1, 255]],
    ["screenTopInto", false, 0.3, [0, 1380, 1, 255], [0, 100, 1, 255]],
    ["screenRightInto", false, 0.3, [720, 100, 1, 255], [0, 100, 1, 255]],
    ["screenLeftInto", true, 0.2, [0, 100, 1, 255], [-720, 100, 1, 255]],
    ["scaleOut", false, 0.4, [0, 100, 0, 255], [0, 100, 1, 255]],
    ["scaleOut", true, 0.2, [0, 100, 1, 255], [0, 100, 0, 255]],
    ["none", false, 0, [0, 100, 1, 255], [0, 100, 1, 255]],
  ])("%s, reversed %s, takes %f s", (key, reverse, seconds, first, last) => {
    const callback = vi.fn();
    AnimLib.action(key, node, { reverse, callback });
    expect(readState()).toEqual(first);
    advanceTime(seconds - 0.02);
    expect(callback).toHaveBeenCalledTimes(seconds ? 0 : 1);
    advanceTime(0.04);
    expect(callback).toHaveBeenCalledTimes(1);
    expect(readState()).toEqual(last);
  });

  it("slides to the given final position", () => {
    AnimLib.action("screenBottomInto", node, { originPos: { x: 30, y: 5 } });
    expect(readState()).toEqual([30, -1275, 1, 255]);
    advanceTime(0.31);
    expect(readState()).toEqual([30, 5, 1, 255]);
  });

  it("keeps filling the screen if the device is rotated during the animation", () => {
    node.addComponent(Align, { left: 0, right: 0, top: 0, bottom: 0, screen: true });
    AnimLib.action("scaleOut", node);
    advanceTime(0.05);
    game.resize(720, 1560);
    advanceTime(0.4);
    expect(node.width).toBe(720);
    expect(node.height).toBe(1560);
    game.resize(720, 1280);
  });

  it("plays the node's first clip to show it, and its second one to hide it", () => {
    const createClip = (name: string, value: number): Clip => ({
      name,
      seconds: 0.5,
      tracks: [
        {
          property: "x",
          keys: [
            [0, 0],
            [0.5, value],
          ],
        },
      ],
    });
    const done = vi.fn();
    AnimLib.action("default", node, done);
    expect(done).toHaveBeenCalledTimes(1);
    node.addComponent(Animation).clips = [createClip("in", 10), createClip("out", 20)];
    advanceTime(0.02);
    AnimLib.action("default", node, done);
    advanceTime(0.2);
    AnimLib.action("default", node, { reverse: true, callback: done });
    advanceTime(0.45);
    expect(done).toHaveBeenCalledTimes(1);
    advanceTime(0.1);
    expect(done).toHaveBeenCalledTimes(2);
    expect(node.x).toBe(20);
  });

  it("stops the previous animation without calling its callback", () => {
    const ends: string[] = [];
    AnimLib.action("scaleOut", node, { reverse: true, callback: () => ends.push("first") });
    advanceTime(0.1);
    AnimLib.action("scaleOut", node, { reverse: true, callback: () => ends.push("second") });
    expect(tweens.size).toBe(1);
    advanceTime(0.5);
    expect(ends).toEqual(["second"]);
    expect(tweens.size).toBe(0);
  });

  it("can be stopped where it is, or moved to its end", () => {
    const done = vi.fn();
    AnimLib.action("fadeIn", node, done);
    advanceTime(0.15);
    AnimLib.stop(node);
    expect(node.opacity).toBeCloseTo(128, 0);
    AnimLib.action("fadeIn", node, done);
    AnimLib.stop(node, true);
    advanceTime(1);
    expect(node.opacity).toBe(255);
    expect(done).toHaveBeenCalledTimes(0);
  });

  it("calls back immediately if the animation doesn't exist", () => {
    const done = vi.fn();
    expect(AnimLib.action("dance", node, done)).toBe(false);
    expect(done).toHaveBeenCalledTimes(1);
    expect(error).toHaveBeenCalledWith("AnimLib", "action fail : ", "dance");
  });
});

it("features can add animations, but can't replace any", () => {
  const { fadeIn } = AnimLib.animFuncs;
  const blink = () => ({});
  AnimLib.addAnimFunc({ blinkA: blink, fadeIn: blink, blinkB: blink });
  AnimLib.addAnimFunc("blinkC");
  AnimLib.addAnimFunc(7 as unknown as string);
  AnimLib.action("none", node, 7 as unknown as boolean);
  expect(AnimLib.animFuncs).toMatchObject({ blinkA: blink, fadeIn });
  expect(AnimLib.animFuncs).not.toHaveProperty("blinkB");
  expect(error.mock.calls.map((line: unknown[]) => line.slice(1).join(" "))).toEqual([
    "addAnimFunc fail :  fadeIn",
    "This location requires a function parameter, but it was not provided.",
    "Error param: number",
    "Error param: number",
  ]);
});

it("testers can force one animation on all nodes", () => {
  DebugList.length = 0;
  const lib = new AnimLibClass();
  lib.onModuleInitEnd();
  const [force, release] = DebugList[0].list ?? [];
  const title = force.title as () => string;
  expect(title()).toBe("强制动画:i18n_151");
  for (const _ of Object.keys(lib.animFuncs)) force.callfunc?.();
  force.callfunc?.();
  expect(title()).toBe("强制动画:fadeIn");
  const isAnimated = (debug: boolean) => {
    DEBUG_MODEL = debug;
    return "tween" in (lib.action("none", node) || {});
  };
  expect(isAnimated(false)).toBe(false);
  expect(isAnimated(true)).toBe(true);
  release.callfunc?.();
  expect(isAnimated(true)).toBe(false);
});
