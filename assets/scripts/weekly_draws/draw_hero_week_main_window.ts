import { component } from "#engine/component";
import { RedDotKey } from "#scripts/commons/badges/red_dot_key";
import { DrawWeekWindow } from "./draw_week_window";

@component("draw_hero_week_main_window")
export class DrawHeroWeekMainWindow extends DrawWeekWindow {
  static readonly resPath = "prefab/hall/activity/draw_hero_week/draw_hero_week_main_window";

  protected override readonly badgeKeys = [RedDotKey.DrawHeroWeekTask, RedDotKey.DrawHeroWeekStore] as const;
}
