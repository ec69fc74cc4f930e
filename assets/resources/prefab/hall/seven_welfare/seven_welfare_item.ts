import { questCell } from "./quest_cell";

export default () => questCell("seven_welfare_item", false);
