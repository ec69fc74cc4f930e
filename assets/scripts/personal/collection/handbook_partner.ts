import { component } from "#engine/component";
import { GameDataHandbook, HandbookType } from "./gamedata_handbook";
import { HandbookViewBase } from "./handbook_view_base";

/** The collection book's page of pets. */
@component("handbook_partner")
export class HandbookPartner extends HandbookViewBase {
  static readonly resPath = "prefab/personal/handbook_partner";

  protected getEntries() {
    return GameDataHandbook.getUnits(HandbookType.partner);
  }
}
