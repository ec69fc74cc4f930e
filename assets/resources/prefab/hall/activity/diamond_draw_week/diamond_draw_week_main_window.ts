import { weekWindow } from "../draw_hero_week/week_parts";

export default () =>
  weekWindow(
    "diamond_draw_week_main_window",
    "i18n_26000044",
    ["i18n_211", "i18n_212"],
    ["diamond_draw_week_task_view", "diamond_draw_week_store_view"],
  );
