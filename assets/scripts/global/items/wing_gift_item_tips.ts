import { component } from "#engine/component";
import { GiftItemTips } from "./gift_item_tips";

/** Bubble that describes wings in a pack or a list of rewards. */
@component("wing_gift_item_tips")
export class WingGiftItemTips extends GiftItemTips {}
