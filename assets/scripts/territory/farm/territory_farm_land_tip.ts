import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { FarmPrompt } from "./farm_prompt";

interface LandPrompt {
  isRipe: boolean;
  isOccupied: boolean;
}

/** A bubble above the player's special plot, shown while it is empty or its animal is fully grown. */
@component("territory_farm_land_tip")
export class TerritoryFarmLandTip extends FarmPrompt {
  @ncg("bubble.plant") plant: Node;
  @ncg("bubble.harvest") harvest: Node;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.FARM_LAND_TIP_UPDATE, this.initData, this);
  }

  initData({ isRipe, isOccupied }: LandPrompt) {
    this.showIcons([
      [this.plant, !isOccupied],
      [this.harvest, isOccupied && isRipe],
    ]);
  }
}
