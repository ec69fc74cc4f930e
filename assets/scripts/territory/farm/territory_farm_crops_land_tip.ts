import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { CropEventType } from "#scripts/game_data/rules/farm_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { FarmPrompt } from "./farm_prompt";

interface PlotPrompt {
  isOccupied: boolean;
  event: CropEventType;
  landPos: number;
  playerOwner: number;
}

/** A bubble above a plot, with an icon for each action that is possible there. */
@component("territory_farm_crops_land_tip")
export class TerritoryFarmCropsLandTip extends FarmPrompt {
  @ncg("bubble.plant") plant: Node;
  @ncg("bubble.water") water: Node;
  @ncg("bubble.pest") pest: Node;
  @ncg("bubble.harvest") harvest: Node;
  @ncg("bubble.steal") steal: Node;
  private isOther = false;
  private shownPrompt: PlotPrompt | undefined = undefined;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.FARM_CROP_TIP_UPDATE, this.onPrompt, this);
  }

  initData({ isOther, ...prompt }: PlotPrompt & { isOther: boolean }) {
    this.isOther = isOther;
    this.show(prompt);
  }

  private onPrompt(prompt: PlotPrompt) {
    const { landPos, playerOwner } = this.shownPrompt ?? {};
    if (prompt.landPos === landPos && prompt.playerOwner === playerOwner) this.show(prompt);
  }

  private show(prompt: PlotPrompt) {
    this.shownPrompt = prompt;
    const { isOccupied, event } = prompt;
    const isRipe = event === CropEventType.Harvest;
    this.showIcons([
      [this.plant, !isOccupied && !this.isOther],
      [this.water, event === CropEventType.Water],
      [this.pest, event === CropEventType.Pest],
      [this.harvest, isRipe && !this.isOther],
      [this.steal, isRipe && this.isOther],
    ]);
  }
}
