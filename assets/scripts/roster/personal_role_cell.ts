import { component } from "#engine/component";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import "#scripts/commons/heroes/personal_role_item";

/** A row of the roster. */
@component("personal_role_cell")
export class PersonalRoleCell extends CommonTableCell {
  override readonly item_name = "personal_role_item";
}
