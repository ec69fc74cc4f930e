import { lineupPage, saveButton } from "./select_heroes_window2";

export default () => lineupPage("select_heroes_window", "i18n_9", [saveButton("i18n_10")]);
