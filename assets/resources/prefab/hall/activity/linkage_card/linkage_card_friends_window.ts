import { label, node } from "#kit/build";
import { inner, row } from "#kit/panels";
import { table } from "#kit/windows";
import { cardWindow, emptyListNotice } from "./parts";

const SIZE = { width: 640, height: 860 };
const LIST_SIZE = { width: SIZE.width - 50, height: SIZE.height - 140 };
const CELL_SIZE = { width: LIST_SIZE.width - 12, height: 118 };

const friendCell = row("linkage_card_friends_cell", CELL_SIZE, [
  node("head", { left: 16, width: 92, height: 92 }),
  label("name:lab", "", "strong", { left: 126, top: 20, width: 210, height: 38 }),
  label("server:lab", "", "label", { left: 126, bottom: 20, width: 210, height: 30 }),
  label("chapter:lab", "", "strong", { right: 18, top: 20, width: 210, height: 38, align: "right" }),
  label("vip:lab", "", "label", { right: 18, bottom: 20, width: 210, height: 30, align: "right" }),
]);

export default () =>
  cardWindow("linkage_card_friends_window", { ...SIZE, title: "i18n_11487" }, [
    label("friend:lab", "i18n_11488", "quiet", { left: 40, top: 58, width: 240, height: 34 }),
    label("progress:lab", "i18n_11489", "quiet", {
      right: 40,
      top: 58,
      width: 240,
      height: 34,
      align: "right",
    }),
    inner("board", { bottom: 32, ...LIST_SIZE }),
    table("common_table_view", friendCell, {
      bottom: 38,
      width: CELL_SIZE.width,
      height: LIST_SIZE.height - 12,
      values: { spacing: 8, PaddingUp: 6, PaddingDown: 6 },
    }),
    emptyListNotice("i18n_31660013", { y: -20 }),
  ]);
