import { heroWeek, taskView } from "./week_parts";

export default () => taskView("draw_hero_week_task_view", "draw_hero_week_task_cell", heroWeek);
