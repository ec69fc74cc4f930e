import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { tween, tweens } from "#engine/tween";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";

const FADE_IN_SECONDS = 0.5;
const FADE_OUT_SECONDS = 0.4;

/** Clouds that cover the switch from one camp to another. */
@component("territory_clouds")
export class TerritoryClouds extends BaseComponent {
  @ncg({ path: "change:ske", type: "Node" }) clouds: Node;

  /** Runs `change` behind the clouds. If called again before that, the earlier `change` is skipped. */
  runBehindClouds(change: () => void) {
    const { clouds } = this;
    tweens.stopTarget(clouds);
    clouds.active = true;
    clouds.opacity = 0;
    tween(clouds)
      .to(FADE_IN_SECONDS, { opacity: 255 })
      .call(() => this.isAlive && change())
      .to(FADE_OUT_SECONDS, { opacity: 0 })
      .set({ active: false })
      .start();
  }
}
