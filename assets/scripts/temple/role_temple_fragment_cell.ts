import { component } from "#engine/component";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";

/** A row of fragments. */
@component("role_temple_fragment_cell")
export class RoleTempleFragmentCell extends CommonTableCell {
  static readonly resPath = "prefab/hall/role_temple/role_temple_fragment_cell";

  override readonly item_name = "role_temple_fragment_item";
}

export { RoleTempleFragmentCell as default };
