import { component } from "#engine/component";
import type { Skeleton } from "#engine/widgets/skeleton";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GameDataWing } from "./gamedata_wing";

/** A senior wing with the player's number of stars. */
@component("wing_senior_spine")
export class WingSeniorSpine extends BaseComponent {
  @ncg({ path: "spine", type: "Skeleton" }) spine: Skeleton;

  /** Returns false if the node was destroyed. */
  async setSpineRes(seniorGroupId: number) {
    if (!this.isValid || !this.node.isValid) return false;
    GameDataWing.setSeniorWingSpineByGroupId(this.spine, seniorGroupId);
    return true;
  }
}
