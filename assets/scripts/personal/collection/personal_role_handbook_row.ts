import { component } from "#engine/component";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import "./personal_role_handbook_item";

/** The gloops of a bond, next to each other. */
@component("personal_role_handbook_row")
export class PersonalRoleHandbookRow extends CommonTableCell {
  override readonly item_name = "personal_role_handbook_item";
}
