import { component } from "#engine/component";
import type { Sprite } from "#engine/widgets/sprite";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { TaskPopupCellCommon } from "./task_popup_cell_common";

/** The default popup about a task's progress, with an image. */
@component("task_popup_cell")
export class TaskPopupCell extends TaskPopupCellCommon {
  @ncg("icon:spr") override taskIcon: Sprite | undefined = undefined;
}
