import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { type PowerChange, PowerChangeWindow } from "./power_change";

/** Brief notice of a change in fighting power. Large increases have a window of their own. */
@component("fp_change_window")
export class FpChangeWindow extends PowerChangeWindow {
  static readonly resPath = "prefab/hall/fp_change_window";

  @ncg("panel.gain") gain: Node;
  @ncg("panel.loss") loss: Node;
  protected override readonly staySeconds = 1;

  override onShow(change: PowerChange) {
    super.onShow(change);
    this.gain.active = change.changeFP > 0;
    this.loss.active = !this.gain.active;
  }
}
