import { gloopRow } from "./personal_role_cell";

export default () => gloopRow("personal_role_view_blop_cell");
