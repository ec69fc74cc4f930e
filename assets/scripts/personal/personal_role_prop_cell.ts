import { component } from "#engine/component";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import "./personal_role_prop_item";

/** A row of the list of properties. */
@component("personal_role_prop_cell")
export class PersonalRolePropCell extends CommonTableCell {
  override readonly item_name = "personal_role_prop_item";
}
