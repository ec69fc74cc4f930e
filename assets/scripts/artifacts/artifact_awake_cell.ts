import { component } from "#engine/component";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import "./artifact_awake_item";

/** A row of artifacts that can be melted down. */
@component("artifact_awake_cell")
export class ArtifactAwakeCell extends CommonTableCell {
  override readonly item_name = "artifact_awake_item";
}
