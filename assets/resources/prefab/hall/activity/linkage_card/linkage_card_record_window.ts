import { label, node, part, sprite } from "#kit/build";
import { inner, row } from "#kit/panels";
import { table } from "#kit/windows";
import { cardWindow, emptyListNotice } from "./parts";

const SIZE = { width: 660, height: 860 };
const LIST_SIZE = { width: SIZE.width - 50, height: SIZE.height - 96 };
const CELL_SIZE = { width: LIST_SIZE.width - 12, height: 104 };

const recordCell = row("linkage_card_record_cell", CELL_SIZE, [
  label("time:lab", "", "label", { left: 20, top: 12, width: 300, height: 28 }),
  node(
    "Layout0",
    {
      left: 20,
      bottom: 14,
      width: CELL_SIZE.width - 40,
      height: 44,
      components: [part("Layout", { type: "row", spacing: 8, alignX: "left" })],
    },
    [
      label("txt1:lab", "", "text", { width: CELL_SIZE.width - 172, height: 38, align: "left" }),
      sprite("flag", "", { width: 40, height: 40 }),
      label("txt2:lab", "", "heading", { width: 76, height: 40, align: "left" }),
    ],
  ),
]);

export default () =>
  cardWindow("linkage_card_record_window", { ...SIZE, title: "i18n_507" }, [
    inner("board", { bottom: 32, ...LIST_SIZE }),
    table("common_table_view", recordCell, {
      bottom: 38,
      width: CELL_SIZE.width,
      height: LIST_SIZE.height - 12,
      values: { spacing: 8, PaddingUp: 6, PaddingDown: 6 },
    }),
    emptyListNotice("i18n_31660014", { y: -10 }),
  ]);
