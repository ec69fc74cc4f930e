import { component } from "#engine/component";
import { DrawWeekStoreItem } from "./draw_week_cells";

@component("draw_hero_week_store_item")
export class DrawHeroWeekStoreItem extends DrawWeekStoreItem {}
