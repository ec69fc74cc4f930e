import type { Node } from "#engine/node";
import { tween } from "#engine/tween";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** Distance by which a bubble moves up and down, and seconds for each direction. */
const RISE_DISTANCE = 7;
const RISE_SECONDS = 0.6;

/** A bubble over a land, with a sign for what can be done there. */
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

  /** Shows the signs that are true. Without any, the bubble is hidden. */
  protected showSigns(signs: readonly (readonly [sign: Node, isTrue: boolean])[]) {
    for (const [sign, isTrue] of signs) sign.active = isTrue;
    this.bubble.active = signs.some(([, isTrue]) => isTrue);
  }
}
