import { component } from "#engine/component";
import { SevenWelfareItem } from "./seven_welfare_item";

/** A quest of the seven-day event, with its reward to the left of the text instead of the right. */
@component("seven_welfare_item_type2")
export class SevenWelfareItemType2 extends SevenWelfareItem {}
