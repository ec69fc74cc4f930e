import { label } from "#kit/build";
import { inner, row } from "#kit/panels";
import { popUp, table } from "#kit/windows";
import { thumbs } from "./parts";

const WIDTH = 620;
const HEIGHT = 800;
const LIST_SIZE = { width: WIDTH - 56, height: HEIGHT - 110 };
const CELL_SIZE = { width: LIST_SIZE.width - 20, height: 70 };

const cell = row("personal_contract_attr_cell", CELL_SIZE, [
  label("name:lab", "", "text", { left: 22, width: CELL_SIZE.width - 134 }),
  thumbs({ right: 16 }),
]);

export default () =>
  popUp("personal_contract_attr_window", "i18n_8000757", { width: WIDTH, height: HEIGHT, ribbon: "blue" }, [
    inner("board", { top: 62, ...LIST_SIZE }),
    table("common_table_view", cell, { top: 68, width: CELL_SIZE.width, height: LIST_SIZE.height - 12 }),
  ]);
