import { game } from "#engine/game";
import type { Rect } from "#engine/geometry";
import type { Node } from "#engine/node";
import { Log } from "#scripts/client_core/reports/log";

/** A rectangle in the browser window, in CSS pixels from the upper left corner. */
export interface FrameRect {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** Returns the number of CSS pixels per unit of the scene, which fills the window. */
const getWindowScale = () => (globalThis.innerWidth || game.visibleSize.width) / game.visibleSize.width;

/** Converts positions between scene and window, for native controls on top of the game. */
export class FrameRectAbility {
  isFullPhone() {
    return game.visibleSize.height / game.visibleSize.width >= 2;
  }

  isiPhoneX() {
    return game.visibleSize.width / game.visibleSize.height <= 0.5;
  }

  convertNodeToFrameRect(node: Node | null | undefined): FrameRect {
    if (!node) {
      Log.e("GlobalFunc", "convertNodeToFrameRect: no node");
      return { left: 0, top: 0, width: 0, height: 0 };
    }
    const { x, y, width, height } = node.worldBox;
    const zoom = getWindowScale();
    return {
      left: (game.visibleSize.width / 2 + x) * zoom,
      top: (game.visibleSize.height / 2 - y - height) * zoom,
      width: width * zoom,
      height: height * zoom,
    };
  }

  getNativeAdapt(node: Node | null | undefined) {
    return this.convertNodeToFrameRect(node);
  }

  /** Converts a rectangle to the scene. `x` and `y` are its lower left corner. */
  convertoFrameRectToCCRect(frame: FrameRect): Rect {
    const zoom = getWindowScale();
    const height = frame.height / zoom;
    const rect = {
      x: frame.left / zoom - game.visibleSize.width / 2,
      y: game.visibleSize.height / 2 - frame.top / zoom - height,
      width: frame.width / zoom,
      height,
    };
    Log.d("GlobalFunc", "convertoFrameRectToCCRect", frame, rect);
    return rect;
  }
}
