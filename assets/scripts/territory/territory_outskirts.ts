import { component } from "#engine/component";
import { NodeEvent } from "#engine/node";
import { getViewRect } from "#engine/widgets/view_watch";
import { AssetsLoader } from "#scripts/client_core/assets/assets_loader";
import { BaseComponent } from "#scripts/client_core/screens/base_component";
import { GF } from "#scripts/global/definitions/global_functions";

const SCENERY_PREFAB = "prefab/hall/territory/territory_outskirts";
/** Maximum width of a screen that shows nothing beside the camp itself. */
const MAX_WIDTH_WITHOUT_SCENERY = 740;

/** Assets that have to load before a camp is shown on this screen. */
export const getOutskirtsAssets = () =>
  getViewRect().width > MAX_WIDTH_WITHOUT_SCENERY ? [{ path: SCENERY_PREFAB, type: "prefab" as const }] : [];

/** Scenery beside a camp. Phones neither load nor draw it. */
@component("territory_outskirts")
export class TerritoryOutskirts extends BaseComponent {
  private isSceneryRequested = false;

  override onEnable() {
    super.onEnable();
    this.node.on(NodeEvent.size, this.updateScenery, this);
    this.updateScenery();
  }

  override onDisable() {
    super.onDisable();
    this.node.offOwner(this);
  }

  private updateScenery() {
    const isWide = this.node.width > MAX_WIDTH_WITHOUT_SCENERY;
    for (const scenery of this.node.children) scenery.active = isWide;
    if (!isWide || this.isSceneryRequested) return;
    this.isSceneryRequested = true;
    AssetsLoader.loadPrefab(SCENERY_PREFAB, (_error, prefab) => {
      if (!prefab || !this.isAlive) return;
      AssetsLoader.retainAssetRef(prefab);
      this.node.addChild(GF.instantiate(prefab));
      this.updateScenery();
    });
  }
}
