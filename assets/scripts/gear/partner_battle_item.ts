import { component } from "#engine/component";
import { GameDataPartner } from "./gamedata_partner";
import { WornSlot } from "./worn_slot";

/** A slot for a pet. */
@component("partner_battle_item")
export class PartnerBattleItem extends WornSlot {
  protected override readonly goods = GameDataPartner;
}
