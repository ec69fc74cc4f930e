import { component } from "#engine/component";
import { GameDataHandbook, HandbookType } from "./gamedata_handbook";
import { HandbookViewBase } from "./handbook_view_base";
import "./handbook_wing_cell";

/** The collection book's page of wings. */
@component("handbook_wing")
export class HandbookWing extends HandbookViewBase {
  static readonly resPath = "prefab/personal/handbook_wing";

  protected getEntries() {
    return GameDataHandbook.getUnits(HandbookType.wing);
  }
}
