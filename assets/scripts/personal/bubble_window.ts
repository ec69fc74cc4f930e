import type { Point } from "#engine/geometry";
import type { Node } from "#engine/node";
import type { TouchEvent } from "#engine/touch";
import { Align } from "#engine/widgets/align";
import type { Layout } from "#engine/widgets/layout";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType } from "#scripts/client_core/screens/ui_enum";

/** How far a bubble stands above what was touched. */
const ABOVE = 130;
/** Further to the side it would leave the screen. */
const MOST_ASIDE = 87;

/** A bubble over something small that was touched, and that its arrow points at. Any tap closes it. */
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

  /** `world` is the place in the world that was touched. */
  protected placeAt(world: Point) {
    const { x, y } = this.node.toLocal(world.x, world.y);
    const aside = Math.max(-MOST_ASIDE, Math.min(MOST_ASIDE, x));
    this.windowNode?.setPosition(aside, y + ABOVE);
    this.arrow.x = x - aside;
  }

  /** As high as its texts, with some room around them. */
  protected fit(room: number) {
    this.layout.updateLayout();
    (this.windowNode as Node).height = this.layout.node.height + room;
    this.arrow.getComponent(Align)?.updateAlignment();
  }
}
