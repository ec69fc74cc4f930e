import { component } from "#engine/component";
import { DiamondDrawWeekData } from "./draw_week_data";
import { DrawWeekStorePage } from "./draw_week_pages";

@component("diamond_draw_week_store_view")
export class DiamondDrawWeekStoreView extends DrawWeekStorePage {
  static readonly resPath = "prefab/hall/activity/diamond_draw_week/diamond_draw_week_store_view";

  protected override readonly event = DiamondDrawWeekData;
}
