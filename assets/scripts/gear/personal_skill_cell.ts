import { component } from "#engine/component";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import "./personal_skill_item";

/** A row of skill books. */
@component("personal_skill_cell")
export class PersonalSkillCell extends CommonTableCell {
  override readonly item_name = "personal_skill_item";
}
