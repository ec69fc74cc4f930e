import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import GameView from "#scripts/client_core/screens/game_view";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { GameDataLineup } from "#scripts/commons/heroes/gamedata_lineup";
import { getOwnFigurePaths } from "#scripts/commons/heroes/gloop_figure";
import { GF } from "#scripts/global/definitions/global_functions";
import { AppConst } from "#scripts/protocol/app_const";
import { TerritoryFarmCropsLandItem } from "./farm/territory_farm_crops_land_item";
import { TerritoryFarmLandItem } from "./farm/territory_farm_land_item";
import { TerritoryMainMyView } from "./territory_main_my_view";
import { getOutskirtsAssets } from "./territory_outskirts";

/** The hall's tab with the player's camp, and the button that opens the mine. */
@component("territory_mine_view")
export class TerritoryMineView extends GameView {
  static readonly resPath = "prefab/hall/territory/territory_mine_view";

  static get dependentAssets() {
    const parts = [TerritoryMainMyView, TerritoryFarmLandItem, TerritoryFarmCropsLandItem];
    return [...parts.map(({ resPath }) => ({ path: resPath, type: "prefab" })), ...getOutskirtsAssets()];
  }

  static getImagesToPreload() {
    return GameDataLineup.getLineByType(AppConst.DomainFight).filter(Boolean).flatMap(getOwnFigurePaths);
  }

  @ncg("territory_view") holder: Node;
  @ncg({ path: "mine_place.mine.mine:but", type: "Node" }) mineButton: Node;
  private land: TerritoryMainMyView | undefined = undefined;

  override onLoad() {
    super.onLoad();
    GF.addView("territory_main_my_view", this.holder, undefined, (node) => {
      this.land = node.getComponent(TerritoryMainMyView);
      this.land?.initTerritoryMain();
    });
    registerGuideTargets(this, { mine: () => this.mineButton });
  }

  /** Draws the camp each time, because the player may have returned from a fight. */
  override onShow() {
    this.land?.initTerritoryMain();
  }
}
