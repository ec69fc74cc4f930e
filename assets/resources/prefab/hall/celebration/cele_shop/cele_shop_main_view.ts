import { node, part } from "#kit/build";
import { panel } from "#kit/panels";
import { table } from "#kit/windows";
import { partPage, ROOM } from "../room";
import { scenery } from "../scenery";
import { CARD } from "./cele_shop_item";

const GAP = 8;
const BOARD = { width: 712, height: 680 };
const LIST = { width: 3 * CARD.width + 2 * GAP, height: BOARD.height - 20 };

const line = node("cele_shop_cell", { width: LIST.width, height: CARD.height }, [
  node("content", {
    width: LIST.width,
    height: CARD.height,
    components: [part("Layout", { type: "row", spacing: GAP, alignX: "left" })],
  }),
]);

export default () =>
  partPage("cele_shop_main_view", [
    panel(
      "bg",
      {
        ...BOARD,
        y: (BOARD.height - ROOM.height) / 2,
        components: [part("Align", { bottom: 0 })],
      },
      [
        scenery(BOARD, [
          ["images/event/balloon", -250, 110, 164],
          ["", 0, 210, 210],
          ["images/event/balloon", 250, 110, 164],
        ]),
      ],
    ),
    table("table_list", line, {
      ...LIST,
      y: (BOARD.height - ROOM.height) / 2,
      components: [part("Align", { bottom: 10 })],
      values: { spacing: GAP, PaddingUp: 10, PaddingDown: 10 },
    }),
  ]);
