import { game } from "#engine/game";
import type { Camera } from "#engine/widgets/camera";
import { core } from "#scripts/client_core/modules/core_module";
import { UIUtils } from "./ui_utils";

/** Adapts a scene to the size of the screen. */
class SceneAdapterClass {
  /**
   * Sets the canvas to the size of the screen. The camera needs no zoom, because the whole game is already
   * scaled to the screen.
   */
  autoAdapter(camera?: Camera) {
    UIUtils.getCanvas()?.setSize(game.visibleSize.width, game.visibleSize.height);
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
