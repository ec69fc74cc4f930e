import { component } from "#engine/component";
import { CommonTableCell } from "#scripts/global/lists/common_table_cell";
import "./personal_artifact_item";

/** A row in the list of the player's artifacts. */
@component("personal_artifact_cell")
export class PersonalArtifactCell extends CommonTableCell {
  override readonly item_name = "personal_artifact_item";
}
