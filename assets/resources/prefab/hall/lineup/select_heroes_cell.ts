import { gloopRow } from "../personal/role/personal_role_cell";

export default () => gloopRow("select_heroes_cell");
