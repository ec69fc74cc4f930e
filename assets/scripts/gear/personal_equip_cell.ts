import { component } from "#engine/component";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import "./personal_equip_item";

/** A row of equipment. */
@component("personal_equip_cell")
export class PersonalEquipCell extends CommonTableCell {
  override readonly item_name = "personal_equip_item";
}
