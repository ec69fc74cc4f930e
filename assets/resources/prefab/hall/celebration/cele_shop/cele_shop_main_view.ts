import { node, part } from "#kit/build";
import { table } from "#kit/windows";
import { BOARD, themedBoard } from "../board";
import { partPage } from "../page_size";
import { CARD } from "./cele_shop_item";

const GAP = 8;
const LIST = { width: 3 * CARD.width + 2 * GAP, height: BOARD.height - 20 };

const cellRow = node("cele_shop_cell", { width: LIST.width, height: CARD.height }, [
  node("content", {
    width: LIST.width,
    height: CARD.height,
    components: [part("Layout", { type: "row", spacing: GAP, alignX: "left" })],
  }),
]);

export default () =>
  partPage("cele_shop_main_view", [
    themedBoard([
      ["images/event/balloon", -250, 110, 164],
      // The page sets this image, because each shop has its own.
      ["", 0, 210, 210],
      ["images/event/balloon", 250, 110, 164],
    ]),
    table("table_list", cellRow, {
      ...LIST,
      bottom: 10,
      pinned: true,
      values: { spacing: GAP, PaddingUp: 10, PaddingDown: 10 },
    }),
  ]);
