import { component } from "#engine/component";
import { DrawHeroWeekData } from "./draw_week_data";
import { DrawWeekStorePage } from "./draw_week_pages";

@component("draw_hero_week_store_view")
export class DrawHeroWeekStoreView extends DrawWeekStorePage {
  static readonly resPath = "prefab/hall/activity/draw_hero_week/draw_hero_week_store_view";

  protected override readonly event = DrawHeroWeekData;
}
