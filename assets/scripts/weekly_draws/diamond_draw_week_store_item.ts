import { component } from "#engine/component";
import { DrawWeekStoreItem } from "./draw_week_cells";

@component("diamond_draw_week_store_item")
export class DiamondDrawWeekStoreItem extends DrawWeekStoreItem {}
