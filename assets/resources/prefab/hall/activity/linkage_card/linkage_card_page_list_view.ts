import { node, part } from "#kit/build";
import { button } from "#kit/buttons";
import { table } from "#kit/windows";
import { PAGE_SIZE, skyBackdrop } from "../linkage86/parts";
import { CARD_SIZE } from "./linkage_card_cell_item";

const BOTTOM_MARGIN = 100;
const LIST_SIZE = { width: PAGE_SIZE.width, height: PAGE_SIZE.height - BOTTOM_MARGIN - 8 };
const SIDE_BUTTON_OPTIONS = { width: 198, height: 78, size: 24 };

const cell = node(
  "linkage_card_page_card_cell",
  {
    width: LIST_SIZE.width - 12,
    height: CARD_SIZE.height + 8,
    components: [part("Layout", { type: "row", spacing: 16, alignX: "left", padding: [14, 0, 0, 0] })],
  },
  [],
);

export default () =>
  node("linkage_card_page_list_view", PAGE_SIZE, [
    skyBackdrop("board", { top: 0, ...LIST_SIZE }),
    node("tabView", { top: 0, ...LIST_SIZE }, [
      table("common_table_view", cell, {
        width: LIST_SIZE.width - 12,
        height: LIST_SIZE.height - 12,
        values: { spacing: 8, PaddingUp: 12, PaddingDown: 12 },
      }),
    ]),
    node("BTM", { bottom: 0, width: PAGE_SIZE.width, height: BOTTOM_MARGIN }, [
      button("btn_record", "blue", "i18n_507", { left: 0, bottom: 4, ...SIDE_BUTTON_OPTIONS }),
      button("btn_coupon", "orange", "i18n_11454", {
        width: 242,
        height: 96,
        size: 34,
        bottom: 0,
        cost: {
          icon: "images/item/item_11015003",
          text: "0",
          iconName: "yueguang_card",
          labelName: "num:lab",
        },
      }),
      button("btn_exchange", "purple", "i18n_11455", { right: 0, bottom: 4, ...SIDE_BUTTON_OPTIONS }),
    ]),
  ]);
