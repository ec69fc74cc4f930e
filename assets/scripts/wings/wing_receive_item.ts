import { component } from "#engine/component";
import { PersonalWingItem } from "./personal_wing_item";

/** Wings that the player has just received, at their first level. */
@component("wing_receive_item")
export class WingReceiveItem extends PersonalWingItem {
  showReceivedWing(groupId: number) {
    this.initData(groupId, undefined, 1);
    for (const mark of [this.selection, this.redpoint, this.wearer, this.seniorMark]) mark.active = false;
  }

  /** Does nothing, because there is nothing to select. */
  override onClickSelect() {}
}
