import { component } from "#engine/component";
import { GameDataHandbook, HandbookType } from "./gamedata_handbook";
import { HandbookViewBase } from "./handbook_view_base";

/** The collection book's page of weapons and armor. */
@component("handbook_equip")
export class HandbookEquip extends HandbookViewBase {
  static readonly resPath = "prefab/personal/handbook_equip";

  protected getEntries() {
    return GameDataHandbook.getUnits(HandbookType.equip);
  }
}
