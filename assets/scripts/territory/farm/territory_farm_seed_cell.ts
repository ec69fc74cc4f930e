import { component } from "#engine/component";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import "./territory_farm_seed_item";

/** A row of seeds. */
@component("territory_farm_seed_cell")
export class TerritoryFarmSeedCell extends CommonTableCell {
  override readonly item_name = "territory_farm_seed_item";
}
