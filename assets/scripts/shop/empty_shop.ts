import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** Speed of the background, in units per second. */
const SPEED = 100;
/** X position at which the background starts. */
const STRIP_START_X = -374;
/**
 * X position at which the background jumps back to its start. The distance is the length of the strip, so
 * that the jump is invisible.
 */
const STRIP_END_X = 3262;
/** Vertical movements of the cart on its bumpy road. */
const BUMP_OFFSETS = [-2, 2, 2, -2];
const MOVE_SECONDS = 0.08;

/** A sold-out shop: the merchant drives home. */
@component("empty_shop")
export class EmptyShop extends BaseComponent {
  @ncg("strip") strip: Node;
  @ncg("car") car: Node;

  override onEnable() {
    super.onEnable();
    this.strip.x = STRIP_START_X;
    const ride = tween(this.car);
    for (const y of BUMP_OFFSETS) ride.by(MOVE_SECONDS, { y }, { easing: "elasticInOut" });
    tween(this.car).forever(ride).start();
  }

  override onDisable() {
    super.onDisable();
    tweens.stopTarget(this.car);
  }

  override update(seconds: number) {
    this.strip.x += SPEED * seconds;
    if (this.strip.x > STRIP_END_X) this.strip.x = STRIP_START_X;
  }
}
