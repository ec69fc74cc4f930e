import { component } from "#engine/component";
import { DrawWeekTaskCell } from "./draw_week_cells";

@component("draw_hero_week_task_cell")
export class DrawHeroWeekTaskCell extends DrawWeekTaskCell {
  protected override readonly mainWindow = "draw_hero_week_main_window";
  protected override readonly shopPage = 4;
}
