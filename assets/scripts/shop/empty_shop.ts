import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** Speed of the background, in units per second. */
const SPEED = 100;
/** X position at which the background starts. */
const START = -374;
/** X position at which it starts again. */
const END = 3262;
/** Vertical movements of the cart on its bumpy road. */
const BUMPS = [-2, 2, 2, -2];
/** Seconds per movement. */
const BUMP = 0.08;

/** A sold-out shop: the merchant drives home. */
@component("empty_shop")
export class EmptyShop extends BaseComponent {
  @ncg("strip") strip: Node;
  @ncg("car") car: Node;

  override onEnable() {
    super.onEnable();
    this.strip.x = START;
    const ride = tween(this.car);
    for (const y of BUMPS) ride.by(BUMP, { y }, { easing: "elasticInOut" });
    tween(this.car).forever(ride).start();
  }

  override onDisable() {
    super.onDisable();
    tweens.stopTarget(this.car);
  }

  override update(seconds: number) {
    this.strip.x += SPEED * seconds;
    if (this.strip.x > END) this.strip.x = START;
  }
}
