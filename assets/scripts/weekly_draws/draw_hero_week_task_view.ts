import { component } from "#engine/component";
import { DrawHeroWeekData } from "./draw_week_data";
import { DrawWeekTaskPage } from "./draw_week_pages";

@component("draw_hero_week_task_view")
export class DrawHeroWeekTaskView extends DrawWeekTaskPage {
  static readonly resPath = "prefab/hall/activity/draw_hero_week/draw_hero_week_task_view";

  protected override readonly event = DrawHeroWeekData;
  protected override readonly mainWindow = "draw_hero_week_main_window";
  protected override readonly shopPage = 4;
  protected override readonly testType = "role_draw";
}
