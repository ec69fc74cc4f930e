import type { Component, ComponentKey } from "#engine/component";
import { game } from "#engine/game";
import type { Node } from "#engine/node";
import { screenReveal } from "#engine/screen_reveal";
import type { Canvas } from "#engine/widgets/canvas";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { ConsoleTool } from "#scripts/client_core/debug/console_tool";
import { UIEvents } from "#scripts/client_core/events/event";
import { Notifier } from "#scripts/client_core/events/notifier";
import { CoreModuleGenerate } from "#scripts/client_core/modules/module_generate";
import { CoreConfig } from "#scripts/client_core/settings/default_config";
import "./ui_events";
import { UIUtils } from "./ui_utils";

/** Script of a scene, a component on its canvas. */
interface SceneScript extends Component {
  init?(param: unknown): void;
  setParam?(param: unknown): void;
}

const RUNNING_ERROR = "scene already running ";
/** Reason for a failed change of scene: another change has started since. */
const REPLACED_ERROR = "this.loadingScene != viewRes ";

/** Changes scenes, and provides the node that contains the windows. */
export class SceneManagerClass extends CoreModuleGenerate("SceneManager") {
  override _TAG = "[SceneManager]";
  /** Path of the scene that is being loaded. */
  loadingScene: string | undefined = undefined;
  curCanvas: Canvas | undefined = undefined;
  curUIRoot: Node | undefined = undefined;
  private changeCount = 0;

  setCanvas(canvas: Canvas | undefined) {
    this.curCanvas = canvas;
  }

  setUIRoot(node: Node | undefined) {
    this.curUIRoot = node;
  }

  /** Loads and runs the scene with this script, and passes the parameter to its `init`. */
  run(scene: ComponentKey, param?: unknown) {
    this.changeScene(
      scene,
      (script) => script.init?.(param),
      (reason) => {
        if (reason === RUNNING_ERROR) this.logW(RUNNING_ERROR, game.scene.name);
        else if (reason !== REPLACED_ERROR) this.logE("run scene error", reason);
      },
    );
  }

  /** Like `run`, but passes the parameter to `setParam` and reports the result. */
  runAsync(scene: ComponentKey, param?: unknown): Promise<Node> {
    return new Promise((resolve, reject) => {
      this.changeScene(
        scene,
        (script) => script.setParam?.(param),
        (reason) => reject(reason instanceof Error ? reason : new Error(reason)),
        resolve,
      );
    });
  }

  /** Returns the node that contains the windows. */
  getUIRootNode(create = false) {
    if (!this.curUIRoot?.isValid)
      this.curUIRoot = UIUtils.getNodeByPath(CoreConfig.UI.Scene.MainUIPath, UIUtils.getCanvas(), create);
    return this.curUIRoot;
  }

  getCanvas() {
    if (!this.curCanvas?.isValid) this.curCanvas = UIUtils.getCanvas(true);
    return this.curCanvas;
  }

  private changeScene(
    scene: ComponentKey,
    passParam: (script: SceneScript) => void,
    fail: (reason: string | Error) => void,
    done?: (scene: Node) => void,
  ) {
    const { viewClass, comName } = UIUtils.toNameClass(scene);
    const path = viewClass?.resPath ?? "";
    this.logI("run scene comp", comName);
    this.logI("loadScene res", path);
    // Check both names, because a scene has the name of its file until it is entered.
    if ([comName, path].includes(game.scene.name)) {
      fail(RUNNING_ERROR);
      return;
    }
    ConsoleTool.print("loadScene", path);
    this.loadingScene = path;
    const changeId = ++this.changeCount;
    AssetsLoader.loadScene(path, (error) => {
      if (changeId !== this.changeCount) {
        fail(REPLACED_ERROR);
        return;
      }
      this.loadingScene = undefined;
      if (error) {
        fail(error);
        return;
      }
      this.logI("loadScene finish", path);
      passParam(this.enterScene(comName, scene));
      screenReveal.hideUntilLoaded(game.scene, true);
      Notifier.trigger(UIEvents.VIEW_SCENE_CHANGE);
      done?.(game.scene);
    });
  }

  private enterScene(name: string, scene: ComponentKey): SceneScript {
    game.scene.name = name;
    const canvas = UIUtils.getCanvas() ?? game.scene;
    canvas.setSize(game.visibleSize.width, game.visibleSize.height);
    return UIUtils.addScriptComponent(canvas, scene) as SceneScript;
  }
}

export const SceneManager = SceneManagerClass.initInstance(SceneManagerClass);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    SceneManager: SceneManagerClass;
  }
}
