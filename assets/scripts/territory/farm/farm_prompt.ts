import type { Node } from "#engine/node";
import { tween } from "#engine/tween";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** Distance by which a bubble moves up and down. */
const RISE_DISTANCE = 7;
/** Seconds that a bubble takes to move up, and again to move down. */
const RISE_SECONDS = 0.6;

/** A bubble above a part of the farm, with an icon for each action that is possible there. */
export abstract class FarmPrompt extends BaseComponent {
  @ncg("bubble") bubble: Node;

  override onLoad() {
    super.onLoad();
    const { bubble } = this;
    const bob = tween(bubble)
      .by(RISE_SECONDS, { y: RISE_DISTANCE }, { easing: "sineInOut" })
      .by(RISE_SECONDS, { y: -RISE_DISTANCE }, { easing: "sineInOut" });
    tween(bubble).forever(bob).start();
  }

  /** Shows the icons whose condition is true. If none is, hides the bubble. */
  protected showIcons(icons: readonly (readonly [sign: Node, isTrue: boolean])[]) {
    for (const [icon, isTrue] of icons) icon.active = isTrue;
    this.bubble.active = icons.some(([, isTrue]) => isTrue);
  }
}
