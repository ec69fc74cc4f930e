import { editButtons, lineupPage } from "#prefab/hall/lineup/select_heroes_window2";

export default () => lineupPage("gvg_setlineup_window", "i18n_31610014", editButtons);
