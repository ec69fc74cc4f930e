import { label, node, part } from "#kit/build";
import { TILE_WIDTH } from "#kit/items";
import { inner, row } from "#kit/panels";
import { popUp, table } from "#kit/windows";

const WIDTH = 660;
const HEIGHT = 860;
const LIST_SIZE = { width: WIDTH - 56, height: HEIGHT - 110 };
const CELL_SIZE = { width: LIST_SIZE.width - 20, height: 136 };

const cell = row("partner_type_cell", CELL_SIZE, [
  label("name:lab", "", "strong", { left: 20, y: 18, width: 172 }),
  label("count:lab", "", "quiet", { left: 20, y: -20, width: 172 }),
  node("content", {
    right: 12,
    width: 3 * (TILE_WIDTH + 12),
    height: TILE_WIDTH,
    components: [part("Layout", { type: "row", spacing: 12, alignX: "left" })],
  }),
]);

export default () =>
  popUp("partner_type_window", "i18n_65", { width: WIDTH, height: HEIGHT, ribbon: "orange" }, [
    inner("board", { top: 62, ...LIST_SIZE }),
    table("common_table_view", cell, { top: 68, width: CELL_SIZE.width, height: LIST_SIZE.height - 12 }),
  ]);
