import { label, node, part, richText } from "#kit/build";
import { inner, plate } from "#kit/panels";
import { outlined } from "#kit/text";
import { popUp, table } from "#kit/windows";
import cell, { CELL_SIZE } from "./personal_contract_info_cell";

const WIDTH = 600;
const HEIGHT = 900;
const BOARD_SIZE = { width: WIDTH - 56, height: 8 * (CELL_SIZE.height + 10) + 32 };
const CAPS_SIZE = { width: WIDTH - 56, height: 6 * 38 + 28 };

/** The window copies this line for each further pact. */
const capText = richText("line1:ric", outlined(22), { maxWidth: CAPS_SIZE.width - 40, lineHeight: 30 });

export default () =>
  popUp("personal_contract_info_view", "i18n_44", { width: WIDTH, height: HEIGHT, ribbon: "purple" }, [
    inner("board", { top: 62, ...BOARD_SIZE }),
    table("common_table_view", cell, { top: 72, width: CELL_SIZE.width, height: BOARD_SIZE.height - 20 }),
    label("caps:lab", "i18n_45", "heading", { bottom: CAPS_SIZE.height + 40, width: WIDTH - 80 }),
    plate("plate", { bottom: 30, ...CAPS_SIZE }),
    node(
      "lines",
      { bottom: 30, ...CAPS_SIZE, components: [part("Layout", { type: "column", spacing: 8 })] },
      [capText],
    ),
  ]);
