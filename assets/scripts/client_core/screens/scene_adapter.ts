import { game } from "#engine/game";
import type { Camera } from "#engine/widgets/camera";
import { core } from "#scripts/client_core/modules/core_module";
import { UIUtils } from "./ui_utils";

/** Fits a scene to the screen that it runs on. */
class SceneAdapterClass {
  /** The picture is scaled as a whole, so a camera shows all of the screen at its plain size. */
  autoAdapter(camera?: Camera) {
    UIUtils.getCanvas()?.setSize(game.view.width, game.view.height);
    if (camera) camera.zoom = 1;
  }
}

export const SceneAdapter = new SceneAdapterClass();

core.setModule("SceneAdapter", SceneAdapter);

declare module "#scripts/client_core/modules/core_module" {
  interface CoreServices {
    SceneAdapter: SceneAdapterClass;
  }
}
