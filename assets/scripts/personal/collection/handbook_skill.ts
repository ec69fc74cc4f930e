import { component } from "#engine/component";
import { GameDataHandbook, HandbookType } from "./gamedata_handbook";
import { HandbookViewBase } from "./handbook_view_base";

/** The collection book's page of skill books. */
@component("handbook_skill")
export class HandbookSkill extends HandbookViewBase {
  static readonly resPath = "prefab/personal/handbook_skill";

  protected getEntries() {
    return GameDataHandbook.getUnits(HandbookType.skill);
  }
}
