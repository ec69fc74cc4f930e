import { node } from "#kit/build";
import { inner } from "#kit/panels";
import { popUp, table } from "#kit/windows";
import { BANNER_SIZE } from "./banner_item_common";

const WIDTH = 700;
const HEIGHT = 1040;
const LIST_SIZE = { width: WIDTH - 52, height: HEIGHT - 112 };

const cell = node("banner_list_cell", { width: LIST_SIZE.width, height: BANNER_SIZE.height });

export default () =>
  popUp("banner_list_window", "i18n_169", { width: WIDTH, height: HEIGHT, panelName: "win_node" }, [
    inner("board", { top: 62, ...LIST_SIZE }),
    table("common_table_view", cell, {
      top: 66,
      width: LIST_SIZE.width,
      height: LIST_SIZE.height - 8,
      values: { spacing: 12, PaddingUp: 10, PaddingDown: 10 },
    }),
  ]);
