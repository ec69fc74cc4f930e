import { label } from "#kit/build";
import { inner, row } from "#kit/panels";
import { popUp, table } from "#kit/windows";
import { thumbs } from "./parts";

const WIDTH = 620;
const HEIGHT = 800;
const LIST = { width: WIDTH - 56, height: HEIGHT - 110 };
const CELL = { width: LIST.width - 20, height: 70 };

const cell = row("personal_contract_attr_cell", CELL, [
  label("name:lab", "", "text", { left: 22, width: CELL.width - 134 }),
  thumbs({ right: 16 }),
]);

export default () =>
  popUp("personal_contract_attr_window", "i18n_8000757", { width: WIDTH, height: HEIGHT, ribbon: "blue" }, [
    inner("board", { top: 62, ...LIST }),
    table("common_table_view", cell, { top: 68, width: CELL.width, height: LIST.height - 12 }),
  ]);
