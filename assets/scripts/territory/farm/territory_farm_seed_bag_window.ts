import { component } from "#engine/component";
import type { Node } from "#engine/node";
import type { Button } from "#engine/widgets/button";
import { ccg, ncg } from "#scripts/client_core/binding/node_decorator";
import { Notifier } from "#scripts/client_core/events/notifier";
import { BaseWindow } from "#scripts/client_core/screens/base_window";
import { showItems } from "#scripts/commons/goods/show_items";
import { registerGuideTargets } from "#scripts/commons/guide/register_guide_targets";
import type { SeedType } from "#scripts/game_data/rules/farm_rules";
import { GameEventType } from "#scripts/global/definitions/game_event";
import { GF } from "#scripts/global/definitions/global_functions";
import type { CommonTableView } from "#scripts/global/lists/common_table_view";
import { GameDataFarm } from "./gamedata_farm";
import "./territory_farm_seed_cell";

const ITEMS_PER_ROW = 3;

interface Opening {
  seedType: SeedType;
  /** Plot where the seed will be planted. */
  landPos: number;
}

/** Seeds for a plot, or eggs for the special plot. The player selects one and plants it. */
@component("territory_farm_seed_bag_window")
export class TerritoryFarmSeedBagWindow extends BaseWindow {
  static readonly resPath = "prefab/hall/territory/territory_farm/territory_farm_seed_bag_window";

  override mask = 180;

  @ncg("windowNode") override windowNode: Node | undefined = undefined;
  @ncg({ path: "windowNode.bottom_content.common_table_view", type: "common_table_view" })
  list: CommonTableView;
  @ncg("windowNode.no_data") noSeeds: Node;
  @ncg("windowNode.yield") yieldBoard: Node;
  @ncg("windowNode.yield.income") income: Node;
  @ncg({ path: "windowNode.btn_grow", type: "Button" }) plantButton: Button;
  private landPos = 0;

  override onLoad() {
    super.onLoad();
    Notifier.listen(GameEventType.SELECT_SEED_ITEM, this.showSelection, this);
    registerGuideTargets(this, { plant_grow: () => this.plantButton.node });
  }

  override onShow({ seedType, landPos }: Opening) {
    this.landPos = landPos;
    this.plantButton.interactable = true;
    const seeds = GameDataFarm.getSeedList(seedType);
    this.noSeeds.active = seeds.length === 0;
    this.list.createCellListByData(GF.getTableViewList(seeds, ITEMS_PER_ROW));
    this.showSelection();
  }

  override onClose() {
    GameDataFarm.clearSelectSeed();
  }

  @ccg("windowNode.btn_grow")
  async onClickPlant() {
    const { seedItem } = GameDataFarm;
    if (!seedItem) return;
    const requiredLevel = GameDataFarm.getSeedConfigById(seedItem)?.farmLevel ?? 0;
    if (GameDataFarm.getFarmLevel().curLv < requiredLevel) return GF.showTip("i18n_13390");
    this.plantButton.interactable = false;
    // `planting` returns undefined if the request fails.
    const planted = await GameDataFarm.planting(seedItem, this.landPos);
    if (!this.isAlive) return;
    if (planted) this.close();
    else this.plantButton.interactable = true;
  }

  @ccg("windowNode.btn_close")
  onClickClose() {
    this.close();
  }

  private showSelection() {
    const { seedItem } = GameDataFarm;
    GF.setNodeGray(this.plantButton.node, !seedItem, true);
    this.yieldBoard.active = seedItem > 0;
    showItems(this.income, GameDataFarm.getCropDesTip(seedItem).incomeList, { scale: 0.9 });
  }
}
