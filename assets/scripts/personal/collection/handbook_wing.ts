import { component } from "#engine/component";
import { HandbookType } from "./gamedata_handbook";
import { HandbookViewBase } from "./handbook_view_base";
import "./handbook_wing_cell";

/** Wings. */
@component("handbook_wing")
export class HandbookWing extends HandbookViewBase {
  static readonly resPath = "prefab/personal/handbook_wing";

  readonly kind = HandbookType.wing;
}
