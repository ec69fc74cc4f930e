import { component } from "#engine/component";
import { GiftItemTips } from "./gift_item_tips";

/** Bubble that describes wings in a pack or a list of rewards. */
@component("wing_gift_item_tips")
export class WingGiftItemTips extends GiftItemTips {}

declare module "#scripts/global/windows/open_window" {
  interface Windows {
    wing_gift_item_tips: Windows["gift_item_tips"];
  }
}
