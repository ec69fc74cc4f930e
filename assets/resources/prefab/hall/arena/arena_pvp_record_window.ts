/*
 * Builds the pop-up with the list of past fights, on a board that fills the panel below its title.
 * A picture with a text lies in the middle, for an empty list.
 */
import { label, node, sprite } from "#kit/build";
import { inner } from "#kit/panels";
import { popUp, table } from "#kit/windows";
import recordItem, { ROW_SIZE } from "./arena_pvp_record_item";

const WIDTH = 676;
const HEIGHT = 960;
/**
 * The height is 960 - 104 = 856, so the board ends at 64 + 856 = 920. The table is inset by 2 at
 * the top and bottom.
 */
const LIST_SIZE = { width: ROW_SIZE.width + 12, height: HEIGHT - 104 };

export default () =>
  popUp("arena_pvp_record_window", "i18n_507", { width: WIDTH, height: HEIGHT, ribbon: "orange" }, [
    inner("board", { top: 64, ...LIST_SIZE }),
    table("list", recordItem, {
      top: 66,
      ...LIST_SIZE,
      height: LIST_SIZE.height - 4,
      values: { spacing: 8 },
    }),
    node("none", { width: 420, height: 220 }, [
      sprite("picture", "images/icon/battle_report", { y: 40, width: 140, height: 140, opacity: 140 }),
      label("text", "i18n_508", "quiet", { y: -62, width: 420, height: 40 }),
    ]),
  ]);
