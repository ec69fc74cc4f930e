import { component } from "#engine/component";
import { GameDataHandbook, HandbookType } from "./gamedata_handbook";
import { HandbookViewBase } from "./handbook_view_base";
import "./handbook_wing_cell";

/** Page of the collection book with wings. */
@component("handbook_wing")
export class HandbookWing extends HandbookViewBase {
  static readonly resPath = "prefab/personal/handbook_wing";

  protected getEntries() {
    return GameDataHandbook.getUnits(HandbookType.wing);
  }
}
