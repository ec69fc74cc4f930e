import { weekWindow } from "./week_parts";

export default () =>
  weekWindow(
    "draw_hero_week_main_window",
    "i18n_26000042",
    ["i18n_239", "i18n_240"],
    ["draw_hero_week_task_view", "draw_hero_week_store_view"],
  );
