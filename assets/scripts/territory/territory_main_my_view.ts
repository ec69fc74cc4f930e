import { component } from "#engine/component";
import type { Node } from "#engine/node";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { showBadges } from "#scripts/commons/badges/badges";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import { TerritorySubFuncType } from "#scripts/game_data/rules/territory_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import type { TerritoryFarmCropsLandItem } from "./farm/territory_farm_crops_land_item";
import { TerritoryManager } from "./gamedata_territory";
import { TerritoryMainWindow } from "./territory_main_window";

const PLOT_COMPONENT = "territory_farm_crops_land_item";

const getOpenParts = () =>
  [
    TerritorySubFuncType.BBQ,
    TerritorySubFuncType.Liege,
    TerritorySubFuncType.Farm,
    TerritorySubFuncType.FramCrop,
  ]
    .map((part) => TerritoryManager.isSelfSubFuncUnlock(part))
    .join();

/** The player's own camp in the hall, with the tutorial's targets and the badges. */
@component("territory_main_my_view")
export class TerritoryMainMyView extends TerritoryMainWindow {
  static override readonly resPath = "prefab/hall/territory/territory_main_window";

  @ncg("btn_bbq") grillButton: Node;
  @ncg("btn_liege") liegeButton: Node;
  @ncg("bottom_bg.self.btn_report.redpoint") reportBadge: Node;
  @ncg("farm_plant.plant1") firstPlot: Node;
  /** Unlocked parts when the camp was drawn last. */
  private drawnParts = "";

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.SYSTEM_UNLOCK, this.onUnlock, this);
    registerGuideTargets(this, {
      territory_liege: () => this.liegeButton,
      territory_bbq: () => this.grillButton,
      territory_neighbor: () => this.neighborsButton,
      plant: () => this.firstPlotButton,
    });
    showBadges({
      [RedDotKey.TerritoryReport]: this.reportBadge,
      [RedDotKey.TerritoryTribute]: this.tributeBadge,
    });
  }

  override initTerritoryMain() {
    super.initTerritoryMain();
    this.drawnParts = getOpenParts();
  }

  /** Button of the farm's first plot; undefined until the farm has been drawn. */
  private get firstPlotButton() {
    return this.firstPlot.children[0]
      ?.getComponent<TerritoryFarmCropsLandItem>(PLOT_COMPONENT)
      ?.getLandBtnNode();
  }

  private onUnlock() {
    if (getOpenParts() !== this.drawnParts) this.initTerritoryMain();
  }
}
