import { component } from "#engine/component";
import { DiamondDrawWeekData } from "./draw_week_data";
import { DrawWeekTaskPage } from "./draw_week_pages";

@component("diamond_draw_week_task_view")
export class DiamondDrawWeekTaskView extends DrawWeekTaskPage {
  static readonly resPath = "prefab/hall/activity/diamond_draw_week/diamond_draw_week_task_view";

  protected override readonly event = DiamondDrawWeekData;
  protected override readonly mainWindow = "diamond_draw_week_main_window";
  protected override readonly shopPage = 0;
  protected override readonly testType = "summon_week";
}
