import { component } from "#engine/component";
import { DrawItem } from "./draw_item";

/** A pool on the summon page, with buttons that take tickets. */
@component("zhtw_draw_item")
export class Zhtw_DrawItem extends DrawItem {}
