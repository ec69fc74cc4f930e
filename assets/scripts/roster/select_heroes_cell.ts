import { component } from "#engine/component";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import "#scripts/commons/heroes/select_heroes_item";

/** A row of gloops to choose from. */
@component("select_heroes_cell")
export class SelectHeroesCell extends CommonTableCell {
  override readonly item_name = "select_heroes_item";
}
