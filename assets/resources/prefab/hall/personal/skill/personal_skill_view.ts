import { label, node, part } from "#kit/build";
import { button, inLine } from "#kit/buttons";
import { badgedButton, chosenGoods, goodsRow, longTable, wornSlot } from "#kit/gear";
import { inner, panel } from "#kit/panels";
import { texts } from "#kit/text";

const SIZE = { width: 720, height: 880 };
const SHELF = { width: 704, height: 186 };
const BUTTON = { width: 318, height: 88, size: 32 };
const LIST = { top: SHELF.height + 36, bottom: 138 };

const bonusLine = part("Layout", { type: "row", spacing: 8, alignX: "right" });
const held = (margins: Record<string, number>) => ({ components: [part("Align", margins)] });
const atFoot = (x: number) => ({ ...BUTTON, x, ...held({ bottom: 36 }) });

/** The skill books, as a page of the personal screen. */
export default () =>
  node("personal_skill_view", { ...SIZE, ...held({ left: 0, right: 0, top: 0, bottom: 0 }) }, [
    panel("board", { width: SHELF.width, height: 680, ...held({ top: SHELF.height + 6, bottom: 8 }) }),
    inner("inner", { width: 660, height: 540, ...held(LIST) }),
    panel("content_bg1", { ...SHELF, ...held({ top: 0 }) }, [
      label("title:lab", "i18n_29", "heading", { left: 30, top: 18, width: 200, align: "left" }),
      node(
        "layout",
        { bottom: 26, width: SHELF.width - 40, height: 100, components: [inLine(10)] },
        [1, 2, 3, 4, 5, 6].map((slot) => wornSlot(`skill_item${slot}`)),
      ),
    ]),
    node("layout", { x: 106, width: 430, height: 36, components: [part("Align", { top: 20 }), bonusLine] }, [
      label("bonus:lab", "i18n_99", "quiet"),
      label("prop:lab", "", texts.gain),
    ]),
    longTable("common_table_view", goodsRow("personal_skill_cell"), LIST),
    chosenGoods("select_item"),
    badgedButton("btn_enhance_all", "green", "i18n_98", atFoot(-165)),
    badgedButton("btn_onekey", "blue", "i18n_8000274", atFoot(165)),
    button("btn_pub", "orange", "i18n_97", atFoot(165)),
    button("cancel_btn", "red", "i18n_136", atFoot(0)),
  ]);
