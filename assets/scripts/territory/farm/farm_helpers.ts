import { component } from "#engine/component";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { ServerTime } from "#scripts/client_core/time/server_time";
import { getCareTexts } from "./care_texts";
import { findCareInProgress } from "./crop_state";
import type { Crop } from "./farm_events";

/** Shows a farmer at each plot where a player is watering the crop or removing its pests. */
@component("farm_helpers")
export class FarmHelpers extends BaseComponent {
  @ncg({ list: "farm_plant.farmer[1-4]:ske", type: "Skeleton" }) farmers: Skeleton[];
  /** Callbacks that hide the farmers, by plot. Canceled when a newer farmer replaces an older one. */
  private readonly hideCallbacks: (() => void)[] = [];

  updateFarmer(plot: number, crop: Crop | undefined) {
    const farmer = this.farmers[plot];
    if (this.hideCallbacks[plot]) this.unschedule(this.hideCallbacks[plot]);
    farmer.node.active = false;
    const care = crop && findCareInProgress(crop, ServerTime.getServerTimeMS());
    if (!care || care.msLeft < 0) return;
    farmer.node.active = true;
    farmer.play(getCareTexts(care.type).animation, { loop: true });
    this.hideCallbacks[plot] = () => {
      farmer.node.active = false;
    };
    this.scheduleOnce(this.hideCallbacks[plot], care.msLeft / 1000);
  }
}
