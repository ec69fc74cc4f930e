import { component } from "#engine/component";
import { TaskPopupCell } from "#scripts/commons/rewards/task_popup_cell";

@component("diamond_draw_week_task_popup_cell")
export class DiamondDrawWeekTaskPopupCell extends TaskPopupCell {}
