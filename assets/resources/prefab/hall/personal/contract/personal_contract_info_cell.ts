import { label } from "#kit/build";
import { row } from "#kit/panels";
import { gradeIcon } from "./parts";

export const CELL_SIZE = { width: 500, height: 46 };

export default () =>
  row("personal_contract_info_cell", CELL_SIZE, [
    gradeIcon({ left: 24 }),
    label("chance:lab", "", "strong", { right: 28, width: 260, align: "right" }),
  ]);
