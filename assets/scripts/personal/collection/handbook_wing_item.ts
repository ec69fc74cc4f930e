import { component } from "#engine/component";
import { HandbookItem } from "./handbook_item";

/** A pair of wings in the book. */
@component("handbook_wing_item")
export class HandbookWingItem extends HandbookItem {}
