import { editButtons, lineupPage } from "./select_heroes_window2";

export default () => lineupPage("select_heroes_window3", "i18n_4", editButtons);
