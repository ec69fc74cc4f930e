import { lineupSlot } from "./select_heroes_top_cell";

export default () => lineupSlot("select_heroes_top_aid", "images/hall/role/role_pos_bg1", "i18n_6");
