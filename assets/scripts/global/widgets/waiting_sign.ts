import { component } from "#engine/component";
import { game } from "#engine/game";
import type { Node } from "#engine/node";
import { touches } from "#engine/touch";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { loadingTracker } from "#scripts/client_core/screens/loading_tracker";
import { UIUtils } from "#scripts/client_core/screens/ui_utils";

const DEGREES_PER_SECOND = 160;
/** Distance above the touch, because a finger covers what is below it. */
const TOUCH_OFFSET_Y = 96;
/** A tap further away than this hides the loading indicator, because the player is doing something else. */
const MAX_TAP_DISTANCE = 120;
const MARGIN = 66;

const clampToScreen = (value: number, size: number) =>
  Math.max(MARGIN - size / 2, Math.min(size / 2 - MARGIN, value));

/** Loading indicator that appears where the player has tapped. It takes no touches. */
@component("waiting_sign")
export class WaitingSign extends BaseComponent {
  static readonly resPath = "prefab/common/waiting_sign";

  @ncg("spinner") spinner: Node;

  /** The tap at which the loading indicator is shown. */
  private tap = touches.lastTap;

  override onEnable() {
    super.onEnable();
    this.tap = touches.lastTap;
    const { x, y } = this.tap;
    this.node.x = clampToScreen(x, game.visibleSize.width);
    this.node.y = clampToScreen(y + TOUCH_OFFSET_Y, game.visibleSize.height);
  }

  override update(seconds: number) {
    this.spinner.angle -= DEGREES_PER_SECOND * seconds;
    const { x, y } = touches.lastTap;
    // Hide the indicator after a tap elsewhere. It appears again if that tap also causes a long wait.
    if (Math.hypot(x - this.tap.x, y - this.tap.y) > MAX_TAP_DISTANCE) this.node.active = false;
  }
}

let sign: Node | undefined;
let isLate = false;

loadingTracker.onLateChange = (late) => {
  isLate = late;
  if (sign) sign.active = late;
  else if (late)
    AssetsLoader.loadPrefab(WaitingSign.resPath, (_error, prefab) => {
      if (!prefab || sign) return;
      sign = UIUtils.instantiate(prefab, "waiting_sign");
      sign.active = isLate;
      game.addPersistentNode(sign);
    });
};
