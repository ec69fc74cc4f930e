import { component } from "#engine/component";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";

/** A row of mounts to choose from. */
@component("personal_mount_equip_cell")
export class PersonalMountEquipCell extends CommonTableCell {
  override readonly item_name = "personal_mount_equip_item";
}
