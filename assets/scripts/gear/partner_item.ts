import { component } from "#engine/component";
import { GameDataPartner } from "./gamedata_partner";
import { WornItem } from "./worn_item";

/** A pet in the list of all pets. */
@component("partner_item")
export class PartnerItem extends WornItem {
  static readonly resPath = "prefab/hall/partner/partner_item";

  protected override readonly goods = GameDataPartner;
}
