import { sprite } from "#kit/build";
import { popup } from "./popup";

export default () =>
  popup("task_popup_cell", sprite("icon:spr", "images/icon/task", { left: 22, width: 88, height: 88 }));
