import { component } from "#engine/component";
import { PersonalWingItem } from "./personal_wing_item";

/** The card on the page of a wing. */
@component("wing_detail_item")
export class WingDetailItem extends PersonalWingItem {
  /** There is nothing else to choose. */
  override onClickSelect() {}
}
