import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Particles } from "#engine/widgets/particles";
import { AudioHelper } from "#scripts/client_core/assets/audio_helper";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Const } from "#scripts/global/definitions/const2";
import { addRays } from "#scripts/global/widgets/rays";
import { type PowerChange, PowerChangeWindow } from "./power_change";

/** Celebrates a large increase in fighting power. */
@component("fp_big_change_window")
export class FpBigChangeWindow extends PowerChangeWindow {
  static readonly resPath = "prefab/hall/fp_big_change_window";

  @ncg("panel.glow") glow: Node;
  @ncg({ path: "panel.stars", type: "Particles" }) stars: Particles;
  protected override readonly staySeconds = 1.6;

  override onLoad() {
    super.onLoad();
    addRays(this.glow);
  }

  override onShow(change: PowerChange) {
    super.onShow(change);
    AudioHelper.playEffect(Const.Music.FpUp);
    this.stars.burst();
  }
}
