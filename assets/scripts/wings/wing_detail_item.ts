import { component } from "#engine/component";
import { PersonalWingItem } from "./personal_wing_item";

/** The wing's card in its details window. */
@component("wing_detail_item")
export class WingDetailItem extends PersonalWingItem {
  /** Does nothing, because there is nothing else to select. */
  override onClickSelect() {}
}
