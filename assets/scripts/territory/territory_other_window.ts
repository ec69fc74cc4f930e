import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { AnimationType, DisplayType } from "#scripts/client_core/screens/ui_enum";
import { GF } from "#scripts/global/definitions/global_functions";
import type { TerritoryVisit } from "./gamedata_territory";
import { TerritoryMainWindow } from "./territory_main_window";

/** Another player's camp. Showing the window again switches to a different camp. */
@component("territory_other_window")
export class TerritoryOtherWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/territory/territory_other_window";

  override displayType = DisplayType.FullCover;
  override animType = AnimationType.None;

  @ncg("territory_view") holder: Node;
  private visit: TerritoryVisit;
  private land: TerritoryMainWindow | undefined = undefined;

  override onLoad() {
    super.onLoad();
    GF.addView("territory_main_window", this.holder, undefined, (node) => {
      this.land = node.getComponent(TerritoryMainWindow);
      if (this.visit) this.land?.initTerritoryMain(this.visit);
    });
  }

  override onShow(visit: TerritoryVisit) {
    this.visit = visit;
    this.land?.initTerritoryMain(visit);
  }

  @ccg("close")
  onClickClose() {
    this.close();
  }
}
