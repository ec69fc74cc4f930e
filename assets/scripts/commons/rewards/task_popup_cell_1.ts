import { component } from "#engine/component";
import type { Label } from "#engine/widgets/label";
import { ncg } from "#scripts/client_core/binding/node_decorator";
import { TaskPopupCellCommon } from "./task_popup_cell_common";

/** A popup about a task that comes in several rounds. Subclasses fill in the number of the round. */
@component("task_popup_cell_1")
export class TaskPopupCell1 extends TaskPopupCellCommon {
  @ncg("count.txt:lab") cntLab: Label;
  @ncg("count.cntDes:lab") override cntDesLab: Label | undefined = undefined;
}
