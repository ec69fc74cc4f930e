import { label, node, sprite } from "#kit/build";
import { textStyles } from "#kit/text";
import { popup } from "./popup";

const rounds = node("count", { left: 18, width: 96, height: 92 }, [
  sprite("icon", "images/icon/task", { width: 88, height: 88 }),
  label("txt:lab", "", textStyles.heading, { y: 16, width: 96, height: 44 }),
  label("cntDes:lab", "i18n_214", "label", { y: -24, width: 96, height: 46, lineHeight: 22 }),
]);

export default () => popup("task_popup_cell_1", rounds);
