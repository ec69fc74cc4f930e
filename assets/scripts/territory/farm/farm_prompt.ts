import type { Node } from "#engine/node";
import { tween } from "#engine/tween";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** How far a bubble bobs, and how long half of that takes. */
const [RISE, SECONDS] = [7, 0.6];

/** A bubble over a land that says with one sign what could be done there. */
export abstract class FarmPrompt extends BaseComponent {
  @ncg("bubble") bubble: Node;

  override onLoad() {
    super.onLoad();
    const { bubble } = this;
    const bob = tween(bubble)
      .by(SECONDS, { y: RISE }, { easing: "sineInOut" })
      .by(SECONDS, { y: -RISE }, { easing: "sineInOut" });
    tween(bubble).forever(bob).start();
  }

  /** Every sign with whether it is true; without one there is no bubble. */
  protected showSigns(signs: readonly (readonly [sign: Node, isTrue: boolean])[]) {
    for (const [sign, isTrue] of signs) sign.active = isTrue;
    this.bubble.active = signs.some(([, isTrue]) => isTrue);
  }
}
