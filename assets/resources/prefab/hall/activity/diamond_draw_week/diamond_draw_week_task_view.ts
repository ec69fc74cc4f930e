import { summonWeek, taskView } from "../draw_hero_week/week_parts";

export default () => taskView("diamond_draw_week_task_view", "diamond_draw_week_task_cell", summonWeek);
