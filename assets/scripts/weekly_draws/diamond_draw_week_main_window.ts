import { component } from "#engine/component";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { DrawWeekWindow } from "./draw_week_window";

@component("diamond_draw_week_main_window")
export class DiamondDrawWeekMainWindow extends DrawWeekWindow {
  static readonly resPath = "prefab/hall/activity/diamond_draw_week/diamond_draw_week_main_window";

  protected override readonly badgeKeys = [
    RedDotKey.DiamondDrawWeekTask,
    RedDotKey.DiamondDrawWeekStore,
  ] as const;
}
