import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import { Align } from "#engine/widgets/align";
import type { Layout } from "#engine/widgets/layout";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";

/** Distance of the bubble above the touched element. */
const BUBBLE_OFFSET_Y = 130;
/** Maximum distance from the center at which the bubble is still fully on the screen. */
const MAX_OFFSET_X = 87;

/** A bubble above a small touched element, with an arrow that points at it. Any tap closes it. */
export abstract class BubbleWindow extends BaseWindow {
  override mask = 0;
  override clickHide = true;
  override animType = AnimationType.Scale;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "windowNode.layout", type: "Layout" }) layout: Layout;
  @ncg("windowNode.arrow") arrow: Node;

  override onTouchEnded(event: TouchEvent) {
    this._isTouchWindow = false;
    super.onTouchEnded(event);
  }

  /** Moves the bubble above the touched element. `world` is the element's position in world coordinates. */
  protected moveBubbleTo(world: Point) {
    const { x, y } = this.node.toLocal(world.x, world.y);
    const offsetX = Math.max(-MAX_OFFSET_X, Math.min(MAX_OFFSET_X, x));
    this.windowNode?.setPosition(offsetX, y + BUBBLE_OFFSET_Y);
    this.arrow.x = x - offsetX;
  }

  /** Fits the bubble's height to its texts, plus `padding` for the margins. */
  protected fitHeight(padding: number) {
    this.layout.updateLayout();
    (this.windowNode as Node).height = this.layout.node.height + padding;
    this.arrow.getComponent(Align)?.updateAlignment();
  }
}
