import { field } from "#kit/bars";
import { label, node } from "#kit/build";
import { button } from "#kit/buttons";
import { cardWindow, codeRow } from "./parts";

const SIZE = { width: 600, height: 430 };
const INNER_WIDTH = SIZE.width - 100;

/**
 * A text, an input field or a code, and a button. Several windows use this prefab, and each shows the nodes
 * that it needs.
 */
export default () =>
  cardWindow("linkage_card_confirm_window", { ...SIZE, closeName: "btn_close:but" }, [
    label("des:lab", "", "text", { top: 60, width: INNER_WIDTH + 10, height: 88, lineHeight: 36 }),
    field("edit:edi", "", { y: 0, width: INNER_WIDTH, height: 76 }),
    node("headNode", { x: -130, y: -4, width: 110, height: 110 }, [
      label("name:lab", "", "heading", { left: 124, width: 270, height: 50 }),
    ]),
    codeRow({ y: 0, width: INNER_WIDTH }),
    button("confirm", "green", "", { bottom: 34, width: 260, labelName: "txt:lab" }),
  ]);
