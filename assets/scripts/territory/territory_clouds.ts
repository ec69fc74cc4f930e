import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

/** Seconds until clouds hide the land, and until they are gone again. */
const [COMING, GOING] = [0.5, 0.4];

/** They pass while one land gives way to another. */
@component("territory_clouds")
export class TerritoryClouds extends BaseComponent {
  @ncg({ path: "change:ske", type: "Node" }) clouds: Node;

  /** `change` runs behind them. Whoever goes on before that never sees the land in between. */
  pass(change: () => void) {
    const { clouds } = this;
    tweens.stopTarget(clouds);
    clouds.active = true;
    clouds.opacity = 0;
    tween(clouds)
      .to(COMING, { opacity: 255 })
      .call(() => this.isAlive && change())
      .to(GOING, { opacity: 0 })
      .set({ active: false })
      .start();
  }
}
