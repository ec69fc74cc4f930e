import { component } from "#engine/component";
import { DrawWeekTaskCell } from "./draw_week_cells";

@component("diamond_draw_week_task_cell")
export class DiamondDrawWeekTaskCell extends DrawWeekTaskCell {
  protected override readonly mainWindow = "diamond_draw_week_main_window";
  protected override readonly shopPage = 0;
}
