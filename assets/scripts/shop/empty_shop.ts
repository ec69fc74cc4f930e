import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** Units a second, and where the world begins anew. */
const SPEED = 100;
const START = -374;
const END = 3262;
/** The cart on its bumpy road. */
const BUMPS = [-2, 2, 2, -2];
const BUMP = 0.08;

/** The merchant has sold everything and drives home. */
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
