import { node, part } from "#kit/build";
import { table } from "#kit/windows";
import { BOARD_SIZE, themedBoard } from "../board";
import { partPage } from "../page_size";
import { CARD_SIZE } from "./cele_shop_item";

const GAP = 8;
const LIST_SIZE = { width: 3 * CARD_SIZE.width + 2 * GAP, height: BOARD_SIZE.height - 20 };

const cellRow = node("cele_shop_cell", { width: LIST_SIZE.width, height: CARD_SIZE.height }, [
  node("content", {
    width: LIST_SIZE.width,
    height: CARD_SIZE.height,
    components: [part("Layout", { type: "row", spacing: GAP, alignX: "left" })],
  }),
]);

export default () =>
  partPage("cele_shop_main_view", [
    themedBoard([
      ["images/event/balloon", -250, 110, 164],
      // The page sets the image in the middle, because each shop has its own.
      ["", 0, 210, 210],
      ["images/event/balloon", 250, 110, 164],
    ]),
    table("table_list", cellRow, {
      ...LIST_SIZE,
      bottom: 10,
      pinned: true,
      values: { spacing: GAP, PaddingUp: 10, PaddingDown: 10 },
    }),
  ]);
