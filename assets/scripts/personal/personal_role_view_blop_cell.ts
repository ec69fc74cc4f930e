import { component } from "#engine/component";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import "./personal_role_view_blop_item";

/** A row of the main line-up: the gloops that fight, or those that support them. */
@component("personal_role_view_blop_cell")
export class PersonalRoleViewBlopCell extends CommonTableCell {
  static readonly resPath = "prefab/hall/personal/role/personal_role_view_blop_cell";

  override readonly item_name = "personal_role_view_blop_item";
}
