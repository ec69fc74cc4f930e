import { label, node, part, richText } from "#kit/build";
import { inner, plate } from "#kit/panels";
import { outlined } from "#kit/text";
import { popUp, table } from "#kit/windows";
import cell, { CELL } from "./personal_contract_info_cell";

const WIDTH = 600;
const HEIGHT = 900;
const BOARD = { width: WIDTH - 56, height: 8 * (CELL.height + 10) + 32 };
const CAPS = { width: WIDTH - 56, height: 6 * 38 + 28 };

/** The window copies this line for each further pact. */
const line = richText("line1:ric", outlined(22), { maxWidth: CAPS.width - 40, lineHeight: 30 });

export default () =>
  popUp("personal_contract_info_view", "i18n_44", { width: WIDTH, height: HEIGHT, ribbon: "purple" }, [
    inner("board", { top: 62, ...BOARD }),
    table("common_table_view", cell, { top: 72, width: CELL.width, height: BOARD.height - 20 }),
    label("caps:lab", "i18n_45", "heading", { bottom: CAPS.height + 40, width: WIDTH - 80 }),
    plate("plate", { bottom: 30, ...CAPS }),
    node("lines", { bottom: 30, ...CAPS, components: [part("Layout", { type: "column", spacing: 8 })] }, [
      line,
    ]),
  ]);
