/*
 * Tests how SceneManager changes scenes, with three scene classes whose resPath selects a module.
 * The modules for "yard" and "barn" are registered before each test, while "nowhere" has none. The
 * yard's module stays pending until openYard is called, so a test can overlap several changes and
 * decide when the slow one arrives. The outcome is read from the script on the canvas, the current
 * scene, loadingScene and the number of change notifications. The last two tests cover the root
 * node for windows and the fit to the screen.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { assets } from "#engine/assets/assets";
import { Component, component } from "#engine/component";
import { game } from "#engine/game";
import type { NodeData } from "#engine/prefab";
import { Camera } from "#engine/widgets/camera";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { FrameEvent } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { Log } from "#scripts/client_core/reports/log";
import { SceneAdapter } from "#scripts/client_core/screens/scene_adapter";
import { SceneManager } from "#scripts/client_core/screens/scene_manager";
import { CoreConfig } from "#scripts/client_core/settings/default_config";
import { waitForResponses } from "../support/wait_for_responses";
import { openEmptyScene } from "./test_scene";

/**
 * Records the calls that it receives along with the parameter, which shows whether a scene was
 * given it by init or by setParam.
 */
@component("yard_scene")
class YardScene extends Component {
  static resPath = "yard";
  params: unknown[] = [];
  init(param: unknown) {
    this.params.push("init", param);
  }
  setParam(param: unknown) {
    this.params.push("setParam", param);
  }
}

/**
 * Inherits the recording, and getScript finds it too because it is a YardScene.
 */
@component("barn_scene")
class BarnScene extends YardScene {
  static override resPath = "barn";
}

@component("lost_scene")
class LostScene extends YardScene {
  static override resPath = "nowhere";
}

const canvas: NodeData = { name: "Canvas", components: [{ type: "Canvas" }] };
let openYard: () => void;
let changes: number;
let error: ReturnType<typeof vi.spyOn>;

beforeEach(() => {
  openEmptyScene();
  // The executor runs at once, so openYard is set before it is used below. As a new function for
  // each test, it also serves as the scope of the listener.
  const gate = new Promise<void>((resolve) => {
    openYard = resolve;
  });
  assets.addModules("scene", "./", {
    "./yard.ts": () => gate.then(() => ({ default: canvas })),
    "./barn.ts": async () => ({ default: canvas }),
  });
  changes = 0;
  Notifier.listen(FrameEvent.VIEW_SCENE_CHANGE, () => changes++, openYard);
  error = vi.spyOn(Log, "e").mockReturnValue();
});

afterEach(() => {
  Notifier.ignoreScope(openYard);
  vi.restoreAllMocks();
});

const getScript = () => SceneManager.getCanvas()?.getComponent(YardScene);

describe("a change of scenes", () => {
  it("ends in the scene that was requested last, and doesn't report the others", async () => {
    // A scene can be given by its class or by its registered name.
    SceneManager.run(YardScene, 1);
    SceneManager.run("lost_scene", 2);
    SceneManager.run("barn_scene", 3);
    expect(SceneManager.loadingScene).toBe("barn");
    // The barn is entered during this wait. The yard arrives only after openYard, and must not
    // replace it.
    await waitForResponses();
    openYard();
    await waitForResponses();
    expect(getScript()).toBeInstanceOf(BarnScene);
    expect(getScript()?.params).toEqual(["init", 3]);
    expect(game.scene.name).toBe("barn_scene");
    expect(SceneManager.loadingScene).toBeUndefined();
    expect(changes).toBe(1);
    // The missing scene causes no error here, since a later request had overtaken it.
    expect(error).not.toHaveBeenCalled();
  });

  it("keeps the current scene if the other one doesn't exist or is the same", async () => {
    SceneManager.run(LostScene);
    await waitForResponses();
    expect(error.mock.calls[0].slice(0, 2)).toEqual(["[SceneManager]", "run scene error"]);
    expect(game.scene.name).toBe("test_scene");
    const warning = vi.spyOn(Log, "w").mockReturnValue();
    // The current scene is recognized by its file name if other code has loaded it, and otherwise by its own
    // name.
    for (const name of ["barn", "barn_scene"]) {
      openEmptyScene(name);
      SceneManager.run(BarnScene);
    }
    expect(SceneManager.loadingScene).toBeUndefined();
    expect(warning).toHaveBeenCalledTimes(2);
  });

  it("resolves a promise, or rejects it if the scene isn't entered", async () => {
    const overtaken = SceneManager.runAsync(YardScene);
    const lost = SceneManager.runAsync(LostScene);
    // Awaited before the next change starts, so that this one fails for its missing module and not
    // because it was overtaken.
    await expect(lost).rejects.toThrow('no scene at "nowhere"');
    const entered = SceneManager.runAsync(BarnScene, 4);
    openYard();
    await expect(overtaken).rejects.toThrow("this.loadingScene != viewRes ");
    await expect(entered).resolves.toBe(game.scene);
    // A scene entered by runAsync gets its parameter through setParam, whereas run uses init.
    expect(getScript()?.params).toEqual(["setParam", 4]);
    await expect(SceneManager.runAsync(BarnScene)).rejects.toThrow("scene already running ");
  });
});

it("finds the root for windows again in each scene", async () => {
  const first = SceneManager.getUIRootNode();
  expect(SceneManager.getUIRootNode(true)).toBe(first);
  CoreConfig.$Load({ UI: { Scene: { MainUIPath: "layers.window" } } });
  // Loaded without SceneManager, so the scene has the file's name, "barn", in the path below.
  AssetsLoader.loadScene("barn");
  await waitForResponses();
  // The root of the previous scene is not returned any more. The canvas has no "layers" node, so
  // nothing is found until the argument true has the path created.
  expect(SceneManager.getUIRootNode()).toBeUndefined();
  expect(SceneManager.getUIRootNode(true)?.path).toBe("barn.Canvas.layers.window");
});

it("fits a scene and its camera to the screen", () => {
  game.resize(720, 1560);
  const camera = Object.assign(new Camera(), { node: game.scene, zoom: 3 });
  SceneAdapter.autoAdapter(camera);
  expect(SceneManager.getCanvas()?.node.height).toBe(1560);
  expect(camera.zoom).toBe(1);
  // The game is shared, so the tall screen must not outlast this test.
  game.resize(720, 1280);
});
